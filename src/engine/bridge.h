#pragma once

#include "engine/app.h"

#include <span>
#include <variant>

namespace eng {
struct Foreign;  using ForeignPtr = std::shared_ptr<Foreign>;
using Value = std::variant<std::monostate, bool, std::int64_t, double, std::string, ForeignPtr>;
struct Foreign { virtual ~Foreign() = default; virtual Value call(std::string_view method, std::span<const Value>) = 0; };

class Bridge {
 public: ForeignPtr type(std::string_view className);   // static methods; null when absent
  Value callStatic(std::string_view className, std::string_view method, std::vector<Value> = {});
  ForeignPtr activity();                        // the first argument of most calls
  ForeignPtr listener(std::string_view interfaceName, std::function<void(std::string_view method, std::span<const Value>)>);
  void provide(std::string className, ForeignPtr); };
struct SimSdk {                                 // the simulated SDK of every desktop build; ins<SimSdk>()
  struct Call { std::string type, method; std::vector<Value> arguments; };  std::vector<Call> calls;   // everything the game asked, in order
  int failInit{}, failLogin{};                  // so many failures first
  enum class Pay { Succeeds, Fails, Late } pay{};       // Late: paid, but only replenishmentOrder delivers it, also after a restart;
                                                        // so with every paid order whose answer the game did not live to hear
  enum class Ad { Rewards, Closed, Fails, Silent } ad{};  bool adReady{true};
  std::string uid{"local"}, deviceId{"desktop"}, appLink; };
}
