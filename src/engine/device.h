#pragma once

#include "engine/app.h"

namespace eng {
class Prefs {                                   // small values outside the data folder; written at the end of the frame and at quit
 public: int number(std::string_view key, int otherwise = 0) const;  std::string text(std::string_view key, std::string otherwise = {}) const;
  void set(std::string_view key, int), set(std::string_view key, std::string);  void remove(std::string_view key); };

enum class DeviceKind { Unknown, Handheld, Console, Desktop };
struct Device {                                 // plain values: a test or a developer panel sets them
  std::string version, id, model, name, language{"en"}, country;   // language as a tag: "en", "zh-Hans", "zh-Hant", "ms-MY"
  DeviceKind kind{DeviceKind::Desktop};  bool editor{};   // editor: a developer's run that skips the device SDK
  Int2 screen;  Rect safeArea;                  // pixels; the safe area from the bottom left
  void setResolution(Int2, bool fullScreen);
  bool openUrl(const std::string&);             // http, https and market links only, without a shell
  void copyText(const std::string&);  std::string copied; };
std::string dataPath(std::string_view file = {});
bool wipeData();                                // deletes what the game itself wrote there, by name; follows no links
}
