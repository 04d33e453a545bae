#pragma once

#include "engine/base.h"

#include <span>

namespace eng {
class Store {                                   // one named table per save block; key = layout version, value = JSON text
 public: bool open(const std::string& folder);  // false: unreadable; nothing is changed
  bool existed() const;                         // was there before open()
  std::vector<std::string> tables() const;
  std::optional<std::string> read(std::string_view table, int key) const;  int greatestKey(std::string_view table) const;   // −1 = empty
  struct Write { std::string table; int key{}; std::optional<std::string> value; };   // no value = delete; key −1 = the whole table
  bool write(std::span<const Write>);           // all or nothing, on disk when it returns
  void close(); };
}
