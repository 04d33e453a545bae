#include "meta/common/Requests.h"

#include "data/Prompts.h"
#include "data/services/ServiceBase.h"
#include "meta/common/SimTools.h"

#include <algorithm>
#include <fmt/format.h>

namespace ZavUroz {

eng::Task<Reply> AskServer(eng::Task<> request, std::vector<CodeText> texts) {
    const auto cover = Prompts::Ins().Cover();
    try {
        co_await std::move(request);
        co_return Reply::Yes;
    } catch (const Service::ServerException& refused) {
        ShowRefusal(refused.ErrorCode, texts);
        co_return Reply::No;
    } catch (const std::exception& failure) {
        eng::log(eng::Level::Warning, failure.what());
    }
    SimTools::Refuse("NETWORK_PROMPT_NET_ERROR");
    co_return Reply::None;
}

void ShowRefusal(int code, const std::vector<CodeText>& texts, std::string_view codeWord) {
    const auto known = std::ranges::find(texts, code, &CodeText::Code);
    if (known != texts.end()) return SimTools::Refuse(std::string(known->TextKey));
    SimTools::RefuseWith(fmt::format("{}{}", codeWord, code));
}

}
