#include "ui/battle/XPictorialBookWindow.h"

#include "battle/scene/BaseBattle.h"
#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "meta/items/SimDataManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "ui/battle/XMainWindow.h"

namespace DAded {

WINDOW(XPictorialBook, "X_PictorialBook", UILayer::PopWin, CacheTime::Once, {.standstill = true, .waitsForOpen = 1})

namespace {
// Who is large in battle is large here, too; ordinary ones come a little closer.
float SizeOf(const XMonsterCfg& row) {
    constexpr float ordinary = 1.1f, great = .83f;
    return row.Scale * (row.MonsterType == int(EntityType::Monster) ? ordinary : great);
}

LevelData& Campaign() { return SimDataManager::Ins().LevelDB; }

bool Has(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}
}

void XPictorialBookPresenter::OnCreated() {
    OnTap(*view->left, [this] { OnClickIndex(index_ - 1); });
    OnTap(*view->right, [this] { OnClickIndex(index_ + 1); });
    OnTap(*view->close, [this] { return FlyAway(); });
    OnTap(view->content->get("mask"), [this] { view->close->fireClick(); });
}

void XPictorialBookPresenter::OnOpened(int monster) {
    auto& profile = PlayerManager::Ins().PlayerData;
    isFirstTime_ = profile.IsPictorialBookShow != 1;
    profile.IsPictorialBookShow = 1;
    seen_ = *Campaign().PictorialPopNames;

    rows_ = Known();
    const auto* wanted = monster ? TableManager::Ins().Row<XMonsterCfg>(monster) : nullptr;
    const auto isWanted = [&](const XMonsterCfg* row) {
        return wanted ? row->MonsterName == wanted->MonsterName : !Has(seen_, row->MonsterName);
    };
    if (wanted && std::ranges::none_of(rows_, isWanted)) rows_.push_back(wanted);
    const auto first = std::ranges::find_if(rows_, isWanted);

    std::vector<std::string> all = seen_;
    for (const auto* row : rows_)
        if (!Has(all, row->MonsterName)) all.push_back(row->MonsterName);
    if (all != seen_) Campaign().PictorialPopNames = all;

    OnClickIndex(first == rows_.end() ? 0 : int(first - rows_.begin()));
}

// Of a level that is won: all. Of the player's own: those of the waves that he has come to.
std::vector<const XMonsterCfg*> XPictorialBookPresenter::Known() {
    std::vector<const XMonsterCfg*> known;
    const auto* battle = BattleManager::Ins().Battle();
    if (!battle) return known;
    const auto& waves = battle->waves.All;
    const int level = battle->BattleData.BattleId, current = Campaign().CurrentLevel;
    const int reached = level < current    ? int(waves.size())
                        : level == current ? std::max<int>(Campaign().MaxLayer, battle->waves.CurrentWaveIndex + 1)
                                           : 1;
    const auto add = [&known](const Wave& wave, const IntRows& groups) {
        for (const auto& group : groups) {
            const std::size_t place = group.size() > 1 ? std::size_t(group[1]) : 0;
            if (place < 1 || place > wave.monsters.size()) continue;
            const auto* row = TableManager::Ins().Row<XMonsterCfg>(wave.monsters[place - 1]);
            if (row && std::ranges::find(known, row->MonsterName, &XMonsterCfg::MonsterName) == known.end())
                known.push_back(row);
        }
    };
    for (std::size_t wave = 0; wave < std::min(waves.size(), std::size_t(std::max(reached, 0))); wave++) {
        add(waves[wave], waves[wave].creatRate);
        add(waves[wave], waves[wave].row->FormationCreat);  // some only come in a formation
    }
    return known;
}

void XPictorialBookPresenter::OnClickIndex(int index) {
    auto& book = *view->book;
    book.get("stage/icon_award").visible = !rows_.empty();
    view->left->visible = index > 0;
    view->right->visible = index + 1 < std::ssize(rows_);
    if (index < 0 || index >= std::ssize(rows_)) return;
    index_ = index;
    const auto& row = *rows_[std::size_t(index)];
    auto& texts = LanguageManager::Ins();
    book.set({{"name/title_top", texts.GetString(row.MonsterName)},
              {"text_tag", texts.GetString(row.MonsterDes)},
              {"stage/icon_award/icon", PathDF::XCommon + row.MonsterModel}});
    auto& figure = book.get("stage/icon_award");
    figure.scaleX = figure.scaleY = SizeOf(row);
    view->newMark->visible = !Has(seen_, row.MonsterName);
    if (view->newMark->visible) seen_.push_back(row.MonsterName);

    view->list->setItems(rows_, [this](eng::ui::Component& item, const XMonsterCfg* row, int place) {
        item.set({{"icon", PathDF::XCommon + row->HeadIcon}, {"isNew", !Has(seen_, row->MonsterName)}});
        item.get("select").visible = place == index_;
        OnTap(item, [this, place] { OnClickIndex(place); });
    });
    view->list->show(index, true);
}

eng::Task<> XPictorialBookPresenter::FlyAway() {
    auto* hud = UIManager::Ins().GetWindow<XMainPresenter>();
    if (isFirstTime_ && hud) {
        const eng::Vec2 button = hud->GetPictorialBtnPos();
        auto& book = *view->book;
        const eng::Defer back{[&book, home = eng::Vec2{book.x, book.y}] {  // it may be opened again at once
            book.x = home.x;
            book.y = home.y;
            book.scaleX = book.scaleY = 1;
        }};
        eng::moveTo(book, button - eng::Vec2{book.width / 2, book.height / 2}, .5f).clock(eng::Clock::Real);
        co_await eng::scaleTo(book, {}, .7f).clock(eng::Clock::Real).finished();
        view->content->visible = false;
    }
    Close();
}

void XPictorialBookPresenter::OnClosed() {
    auto* hud = UIManager::Ins().GetWindow<XMainPresenter>();
    if (!hud) return;
    hud->RefreshPictorialShow();
    hud->SetPictorialNewShow(false);
}

}
