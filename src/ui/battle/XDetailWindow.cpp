#include "ui/battle/XDetailWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/common/GameConfig.h"
#include "meta/common/Numbers.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/SkillTables.h"

#include <fmt/format.h>

namespace DAded {

WINDOW(XDetail, "X_DetailWin", UILayer::TopWin, CacheTime::Once)

namespace {

enum class Colour { Same, More, Less };

// At most two digits behind the point.
std::string Short(double number) { return eng::number(std::round(number * 100) / 100); }

std::string ValueText(const AttributeCfg& row, double value) {
    const auto type = AttrType(row.ID);
    if (type == AttrType::Speed || type == AttrType::GRadius) value /= GameConfig::PERCENT_W;
    if (!row.Flag) return Short(value / 100) + "%";
    return value >= 10000 ? CommonTools::FormatNum(eng::toInt(value)) : Short(value);
}

}

void XDetailPresenter::OnOpened(AttributeSet attributes) {
    std::vector<const AttributeCfg*> shown;
    for (const auto& row : TableManager::Ins().Rows<AttributeCfg>())
        if (row.IfShow) shown.push_back(&row);
    std::ranges::stable_sort(shown, {}, &AttributeCfg::Sort);

    view->list->setItems(shown, [this, attributes](eng::ui::Component& item, const AttributeCfg* row) {
        auto& texts = LanguageManager::Ins();
        const auto type = AttrType(row->ID);
        const int value = attributes.GetValue(type), base = attributes.GetBaseValue(type);
        item.set({{"icon", PathDF::XCommon + row->Icon},
                  {"title", texts.GetString(row->Text)},
                  {"des", ValueText(*row, value)},
                  {"text_color", value > base   ? Colour::More
                                 : value < base ? Colour::Less
                                                : Colour::Same}});
        OnTap(item, [this, row] {
            auto& texts = LanguageManager::Ins();
            Explain(texts.GetString(row->Text), texts.GetString(row->Des));
        });
    });
}

void XDetailPresenter::Explain(const std::string& name, const std::string& description) {
    view->tag->visible = false;
    view->name->visible = view->description->visible = true;
    view->name->text = name;
    view->description->text = description;
}

}
