#pragma once

#include "engine/task.h"

namespace eng {
class Canvas; struct Request; struct Reply;
struct Setup {                                  // everything in which two runs can differ; tests fill it by hand
  bool window{};                                // false: no display, no sound device
  bool realClock{};                             // false: time passes only through step()
  int width{1080}, height{1920}, fps{60};
  Rect safeArea{};                              // pixels from the bottom left; empty = the whole screen
  std::string assets{"Assets/GameRes"}, data{"data"}, prefs{"prefs.json"};   // prefs survive a wipe of data
  std::string scene{"Scenes/Boot"};             // loaded before the first frame; "" = none
  std::int64_t utc{};                           // device clock at the start, Unix seconds; 0 = the real one
  std::uint64_t seed{1};
  std::function<Reply(const Request&)> server{};  // answers all HTTP requests in the process; none = the network
  static Setup from(int argc, char** argv); };  // --headless --size WxH --seed N --until SECONDS --shot FILE.png

struct Module {                                 // one per App; owns arrays and loops over them: the fast path
  virtual ~Module() = default;
  virtual void fixedStep(float) {}  virtual void update(float) {}  virtual void lateUpdate(float) {}
  virtual void draw(Canvas&) {}  virtual void focus(bool) {}  virtual void quit() {} };

class App {
 public: explicit App(Setup);  ~App();          // ~App destroys everything in reverse order of creation
  static App& current();
  int  run();                                   // frames on the real clock until quit(); returns its code
  void step(float seconds = 1 / 60.f);          // one frame
  bool stepUntil(const std::function<bool()>& done, float seconds = 60);   // false: time was up first
  void quit(int code = 0);                      // quit hooks at the end of this frame, then the loop ends
  void post(std::function<void()>);             // from any thread: runs in stage 3 of the next frame
  void setFps(int);
  Scope tasks; };                               // for work that lives as long as the process

template<class T> T& ins();                     // the App's one T; made on first use
template<class T> T* tryIns();                  // never makes one
template<class T, class... A> T& make(A&&...);  // makes it now, with arguments; a second one is an error
template<class T> void drop();                  // tryIns finds none from now on; destroyed at the end of the frame

struct Time {                                   // ins<Time>()
  float dt{}, realDt{};                         // this frame's step, game and real; inside a fixed step dt is 0.02f
  double now{}, realNow{};                      // seconds since the start: game, real (runs on in a suspend)
  std::int64_t fixedMs{};                       // fixed steps × 20: cooldowns compare whole numbers
  float scale{1};  static constexpr float fixedDt = 0.02f;  long frame{};
  [[nodiscard]] Sub pause();  bool paused() const;      // the game clock stands still while anybody holds such a Sub
  std::int64_t utc() const, utcMs() const;      // device clock, Unix
  std::int64_t local() const;  int zoneHours() const; };   // device clock as it stands on the wall, as Unix seconds; base offset from UTC
struct Date { int year{}, month{}, day{}, hour{}, minute{}, second{}, weekday{}; };   // weekday 0 = Sunday
Date toDate(std::int64_t unix);  std::int64_t toUnix(const Date&);
std::string dateText(const Date&, std::string_view pattern);          // "yyyy-MM-dd HH:mm:ss", "MM/dd/yyyy HH:mm:ss", "yyyyMMddHHmm"
std::optional<Date> parseDate(std::string_view text, std::string_view pattern);
}
