#pragma once

#include "engine/task.h"

#include <string_view>

namespace ZavUroz {

// What the player asks of the server. The screen is covered until the answer is there, and he is told why it was a no:
// by the text for its code, or by the code itself.
//
//   if (co_await AskServer(FriendService::Ins().AddFriend(id), {{40004, "Tips_friend_8"}}) == Reply::Yes) …
enum class Reply { Yes, No, None };  // None: no answer came
struct CodeText {
    int Code;
    std::string_view TextKey;
};
eng::Task<Reply> AskServer(eng::Task<> request, std::vector<CodeText> texts = {});

// The same, with what the server told.
template <class T>
eng::Task<std::optional<T>> AskServerFor(eng::Task<T> request, Reply& reply, std::vector<CodeText> texts = {}) {
    std::optional<T> told;
    const auto keep = [](eng::Task<T> request, std::optional<T>& told) -> eng::Task<> {
        told = co_await std::move(request);
    };
    reply = co_await AskServer(keep(std::move(request), told), std::move(texts));
    co_return told;
}

void ShowRefusal(int code, const std::vector<CodeText>& texts, std::string_view codeWord = "Error: ");

}
