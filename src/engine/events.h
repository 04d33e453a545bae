#pragma once

#include "engine/app.h"

namespace eng {
template<class Key> class Bus {
 public: explicit Bus(bool newestFirst = false);
  template<class M, class F> [[nodiscard]] Sub on(const Key&, F handler);   // handler(const M*); null = sent without a message
  template<class M> void send(const Key&, const M&);  void send(const Key&); };   // runs all handlers now, on this thread
struct Events : Bus<int> { Events() : Bus(true) {} };   // ins<Events>(): the numbered events of the whole game
}
