#pragma once

#include "engine/app.h"

namespace Tessel {

// A developer's tool: sends each line of the log to a collecting server, from desktop builds only. Nothing starts it.
class LogClient {
public:
    void Init(std::string url, bool isSend);
    void OnDestory();

private:
    std::string url_, device_;
    eng::Sub lines_;
    eng::Scope sending_;
};

}
