#include "ui/common/LiveTexts.h"

#include "meta/common/Numbers.h"
#include "meta/common/SimTools.h"
#include "meta/common/Times.h"
#include "meta/items/RewardTools.h"
#include "meta/items/SimDataManager.h"
#include "meta/settings/LanguageManager.h"

#include <fmt/format.h>

namespace ZavUroz {

void CountDown(eng::ui::Node& text, Countdown clock) {
    if (!clock.Words) clock.Words = CommonTools::GetRemainFormatTime;
    const auto show = [&text, left = clock.Left, words = clock.Words](std::int64_t& shown) {
        const std::int64_t now = std::max<std::int64_t>(left(), 0);
        if (now == shown) return false;
        shown = now;
        const std::string told = words(now);
        text.display(told);
        text.visible = !told.empty();
        return now == 0;
    };
    std::int64_t first = -1;
    show(first);
    text.whileSeen([show, over = std::move(clock.Over), shown = std::int64_t{-1}]() mutable {
        if (show(shown) && over) over();
    });
}

std::function<std::int64_t()> Until(std::int64_t end) {
    return [end] { return end - CommonTools::GetUtcTimeStamp(); };
}

std::function<std::string(std::int64_t)> Told(std::string textKey) {
    return [textKey](std::int64_t left) {
        return eng::fill(LanguageManager::Ins().GetString(textKey), CommonTools::GetRemainFormatTime(left));
    };
}

namespace {

// Letters with an outline stand on a button or a picture, the others on paper.
std::function<void()> Colouring(eng::ui::Text& number, int item, int count) {
    const auto red = eng::Colour::of(number.stroke.a > 0 ? "#FFA08C" : "#C8402E");
    if (number.colour == red) number.read("colour", number.written("colour"));  // the last price was too high
    return [&number, item, count, red, usual = number.colour] {
        number.colour = SimTools::SubResCheck(item, count) ? red : usual;
    };
}

}

void KeepTrue(eng::ui::Node& node, std::function<void()> renew) {
    renew();
    node.whileSeen(std::move(renew));
}

void RedWhileShort(eng::ui::Text& number, int item, int count) { KeepTrue(number, Colouring(number, item, count)); }

void ShowPrice(eng::ui::Component& price, int item, int count, PriceStyle style) {
    price.set("icon", RewardTools::GetRewardShowById(item, 0).Icon);
    price.get("icon").visible = count > 0;
    price.isPrice = count > 0 && (item == ItemId::Gold || item == ItemId::Diamond) && style != PriceStyle::Tag;
    auto& number = price.get<eng::ui::Text>("title");
    KeepTrue(number, [&number, item, count, style, colour = Colouring(number, item, count)] {
        using CommonTools::FormatNum;
        number.text = count ? FormatNum(count) : LanguageManager::Ins().GetString("Common_Free");
        if (count && style == PriceStyle::HeldOfPrice)
            number.text = fmt::format("{}/{}", FormatNum(SimDataManager::Ins().GetResItemNum(item)), number.text);
        colour();
    });
}

}
