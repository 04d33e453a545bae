#pragma once

#include "data/LocalDataManager.h"

namespace Tessel {

// What waits in a save block until the server has answered: letters, the points of a battle. It goes out in order, one
// at a time, and is on disk before that. A game that dies before it has noted the answer sends the same again, so each
// holds what the server knows it by: a request_id, or its time.
//
//   Outbox<Letter> Letters{this, "Letters"};
//   …
//   Letters.Edit().push_back(letter);
//   co_await Letters.Send([](Letter letter) { return MailService::Ins().SendLocalMail(letter); });
template <class T> class Outbox : public Prop<std::vector<T>> {
public:
    using Prop<std::vector<T>>::Prop;

    // `send` ends when there was an answer, whatever it said. It throws when there was none: then that one stays, with
    // all behind it, and the result is no.
    template <class F> eng::Task<bool> Send(F send) {
        if (std::exchange(isSending_, true)) co_return true;
        const eng::Defer over{[this] { isSending_ = false; }};
        while (!(*this)->empty()) {
            co_await eng::nextFrame();  // what has changed along with it is saved along with it
            while (!LocalDataManager::Ins().CheckSave()) co_await eng::delay(fullDiskPauseMs, eng::Clock::Real);
            try {
                co_await send((*this)->front());
            } catch (const std::exception& failure) {
                eng::log(eng::Level::Warning, failure.what());
                co_return false;
            }
            this->Edit().erase((*this)->begin());
        }
        co_return true;
    }

private:
    static constexpr int fullDiskPauseMs = 1000;
    bool isSending_{};
};

}
