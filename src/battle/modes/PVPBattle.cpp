#include "battle/modes/PVPBattle.h"

#include "battle/grid/WaveData.h"
#include "data/LocalDataManager.h"
#include "data/sdk/TABattleParams.h"
#include "data/sdk/TASDK.h"
#include "data/services/PvPService.h"
#include "data/TableManager.h"
#include "meta/common/Times.h"
#include "meta/modes/Define.h"
#include "meta/modes/PvPManager.h"
#include "meta/player/Friend.h"
#include "meta/player/PlayerManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/tables/DataManager.h"
#include "meta/tables/ItemTables.h"

#include <fmt/format.h>

namespace DAded {
using Main::Module::Services::PvPService;

namespace {

constexpr int wellOfHeroes = 1'000'000, wellOfRivals = 90'000'000;  // life that no round wears down

int Setting(GlobalConfig key) { return DataManager::GlobalCfgs(key).Int(); }

void Fortify(Fighter& hero, int life) {
    hero.attributes.SetValue(AttrType::MaxHP, life);
    hero.attributes.SetValue(AttrType::HP, life);
}

std::string NewId() {
    return fmt::format("{}-{:06}", CommonTools::GetUtcMilliTimeStamp(),
                       eng::ins<eng::LookRandom>().number(0, 1'000'000));
}

// The great skill that he has brought along, with its button.
void ShowBond(BaseBattle& battle, const Fighter& hero) {
    const auto& row = *hero.role->Hero;
    const auto* card = TableManager::Ins().Find<SkillListCfg>(row.LinkSkilledID.Card);
    if (!card || card->SkillEffect.empty()) return;
    for (const Skill& skill : hero.skills)
        if (!skill.isRemoved && skill.row->ID == card->SkillEffect.back())
            battle.bonds[int(ECamp::Opponent)].push_back({.HeroId = row.ID,
                                                          .HeroType = row.HeroType,
                                                          .HeroQuality = row.Quality,
                                                          .SkillListId = card->ID,
                                                          .skill = skill.row,
                                                          .by = hero.id,
                                                          .since = battle.now});
}

// Others meet this garden later. Nobody waits for it, so it may be on its way when the duel is over.
eng::Task<> Send(std::string duel, int round, bool isWon, int lives, std::string garden) {
    auto& player = PlayerManager::Ins();
    const auto *avatar = player.GetPlayerAvatar(), *frame = player.GetPlayerAvatarFrame();
    try {
        co_await PvPService::Ins().UploadWaveResult(std::move(duel), round, isWon, lives, avatar ? avatar->ID : 0,
                                                    player.GetPlayerName(), frame ? frame->ID : 0,
                                                    PvPManager::Ins().Data.TrophyNum, PvPManager::Ins().GetRank().ID,
                                                    player.GetLv(), std::move(garden));
        eng::log(eng::Level::Log, "SaveOpponentToServer");
    } catch (const std::exception& failure) {
        eng::log(eng::Level::Warning, std::string("A round of a duel was not sent: ") + failure.what());
    }
}

}

PVPBattle::PVPBattle(const PvPLevelCfg& row)
    : BaseBattle({.BattleType = CombatType::PVP, .BattleId = 1, .MapId = row.MapId},
                 {.LevelType = "pvp",
                  .StartCoins = GlobalConfig::PvPStartSilverCoin,
                  .Grid = GlobalConfig::PvPGrid,
                  .LeftOutCards = GlobalConfig::PvPPassSkilllist,
                  .WaveCoins = GlobalConfig::PvPWaveSilverCoin,
                  .Afterwards = OpenSimState::PVP,
                  .Leaving = "PVP_12"}),
      row_(row),
      id_(NewId()) {
    targets.IsDuel = true;
}

double PVPBattle::GetWallHPRate() const { return Setting(GlobalConfig::PVPHpBonus); }

BattleSummary PVPBattle::Summary() const {
    return {.isWon = BattleState == EBattleState::Win, .title = LanguageManager::Ins().GetString("PVPFunctionName")};
}

int PVPBattle::GetCurHp() const {
    const int most = Setting(GlobalConfig::PVPDefaultTimes);
    return std::clamp(most + won_ - decided_, 0, most);
}

bool PVPBattle::IsDecided() const { return !GetCurHp() || won_ >= Setting(GlobalConfig::PVPWinningTimes); }

eng::Task<> PVPBattle::Load() {
    co_await BaseBattle::Load();
    CreateWall(*this, map.WallPoint(ECamp::Opponent), ECamp::Opponent);
    for (const ECamp camp : {ECamp::Player, ECamp::Opponent}) {
        Fighter& wall = *fighters.Wall(camp);
        wall.size = 0;  // the hedges are the meadow's own: only bars tell how the walls stand
        if (wall.body->collider) wall.body->collider->setEnabled(false);  // shots fly over both: they are for heroes
    }
}

eng::Task<> PVPBattle::Play() {
    tasks_.start(Ask());
    for (auto mode = OpenBagMode::EnterBattle;; mode = OpenBagMode::WaveEnd) {
        co_await Backpack(mode);
        for (auto& side : bonds) side.clear();  // their cooldowns begin anew in each round
        PlaceHeroes();
        for (Fighter* hero : fighters.All(Group::Heroes)) Fortify(*hero, wellOfHeroes);
        const auto cardsOfRound = DataManager::GlobalCfgs(GlobalConfig::PVPSkillChooseNumb).Ints();
        cards.owed += std::size_t(Round()) < cardsOfRound.size() ? cardsOfRound[std::size_t(Round())] : 1;
        while (cards.owed > 0) co_await ChooseCards();
        if (const auto& meet = DuelPrompts::Ins().Meet) co_await meet(*this);
        co_await GetOpponentData();

        BeginWave();
        const double own = Raise(ECamp::Player);
        lastWall_ = eng::toInt(own);
        fallen_.reset();
        powerUp_ = 0;
        const std::int64_t begun = now;
        endsAt = now + Setting(GlobalConfig::PvPBattleTime) * 1000;
        waves.Start(Round());
        {
            eng::Scope clock;
            clock.start(PowerUp());
            co_await Fight([this] { return waves.IsEnd(); });  // a tester has had enough of it
        }
        const bool isWon = fallen_ ? *fallen_ == ECamp::Opponent : HasFallen(ECamp::Opponent) && !HasFallen();
        EndRound(isWon ? RoundEnd::Won : HasFallen() ? RoundEnd::Fallen : RoundEnd::TimeUp, now - begun);
        if (now - begun >= 1000 || IsDecided()) Upload(isWon, GetCurHp());
        if (IsDecided()) co_return co_await Settle(GetCurHp() ? EBattleState::Win : EBattleState::Lose);
        tasks_.start(Ask());  // while he still reads how this round went
        if (const auto& tell = DuelPrompts::Ins().RoundOver) co_await tell(*this);
        auto& wall = fighters.Wall()->attributes;  // till now its bar shows how the round has ended
        wall.SetValue(AttrType::MaxHP, wall.GetValueF(AttrType::MaxHP) - own * (GetWallHPRate() - 1));
        co_await EndWave(0);  // he has waited already: coins fly into the open backpack
        for (const ECamp camp : {ECamp::Player, ECamp::Opponent}) {  // each round begins with whole walls
            Fighter& mended = *fighters.Wall(camp);
            Set(*this, mended, AttrType::HP, mended.attributes.GetValueF(AttrType::MaxHP));
            RememberWounds(mended);
        }
    }
}

// ---- Who comes ----

eng::Task<> PVPBattle::Ask() {
    isAsking_ = true;
    const eng::Defer done{[this] { isAsking_ = false; }};
    Rival.Garden.reset();
    auto& player = PlayerManager::Ins();
    const auto *avatar = player.GetPlayerAvatar(), *frame = player.GetPlayerAvatarFrame();
    Myself = {.Username = player.GetPlayerName(),
              .Icon = avatar ? avatar->ID : 0,
              .Frame = frame ? frame->ID : 0,
              .CP = player.GetLv(),
              .WinCount = won_,
              .AllWaveCount = decided_,
              .Lives = GetCurHp()};
    const auto& rank = PvPManager::Ins().GetRank();
    if (rank.RankInterval.size() < 2) co_return;
    const auto found =
        co_await PvPService::Ins().Matching(id_, PvPManager::Ins().Data.TrophyNum, rank.ID, player.GetLv(), GetCurHp(),
                                            decided_, rank.RankInterval[0], rank.RankInterval[1]);
    if (!found) co_return eng::log(eng::Level::Log, "GetOpponentFromServer rsp is null");
    const int most = Setting(GlobalConfig::PVPDefaultTimes), played = std::clamp(found->wave, 0, 1000);
    const int lives = std::clamp(found->opport, 0, most);
    Rival = {.Username = ShownName(found->uname),
             .Icon = found->icon,
             .Frame = found->frame,
             .CP = found->cp,
             .WinCount = std::clamp(lives + played - most, 0, played),
             .AllWaveCount = played,
             .Lives = lives,
             .Garden = Deserialize(found->attrs)};
    if (!Rival.Garden) eng::log(eng::Level::Warning, "Deserialize OpponentData error: the garden of " + Rival.Username);
}

// Those of the last round may still be on the list.
bool PVPBattle::IsRivalThere() const {
    return std::ranges::any_of(fighters.All(Group::OpponentHeroes), &Fighter::isActive);
}

eng::Task<> PVPBattle::GetOpponentData() {
    co_await eng::until([this] { return !isAsking_; });
    if (IsRivalThere()) co_return;
    if (!Rival.Garden) Mirror();
    PlaceRivals();
}

// Nobody is there: the player's own heroes, and from four on one fewer. He has a name of his own, and the face of the
// last rival.
void PVPBattle::Mirror() {
    constexpr std::size_t many = 4;
    constexpr int firstName = 88000, names = 1000;
    std::vector<const Fighter*> heroes;
    for (const Fighter* hero : fighters.All(Group::Heroes))
        if (hero->isActive) heroes.push_back(hero);
    if (heroes.size() >= many) heroes.pop_back();
    const int most = Setting(GlobalConfig::PVPDefaultTimes);
    Rival.Username = fmt::format("Player{}", firstName + eng::ins<eng::LookRandom>().number(0, names));
    Rival.WinCount = std::max(won_, 1);
    Rival.Lives = std::clamp(most + Rival.WinCount - Rival.AllWaveCount, 0, most);
    Rival.Garden.emplace();
    for (const Fighter* hero : heroes) Rival.Garden->Add(*hero);
    // What heroes give to a wall counts from the second round on: the first one is easy.
    if (const Fighter* wall = fighters.Wall())
        Rival.Garden->Add(*wall, std::max(wall->Value(AttrType::MaxHP), lastWall_));
}

// Each at his place in the list, wherever that names the wall.
void PVPBattle::PlaceRivals() {
    const auto& entries = Rival.Garden->_opponents;
    const bool isWallLast = entries.back().Type.value == EntityType::WALL;
    const auto places = HeroPlaces(int(entries.size()) - isWallLast, ECamp::Opponent);
    for (std::size_t i = 0; i < entries.size(); i++) {
        const Opponent& entry = entries[i];
        if (entry.Type.value == EntityType::WALL) {
            ResetEntityInfo(*this, *fighters.Wall(ECamp::Opponent), entry);
            continue;
        }
        const RoleEntity& role =
            grid.Add(offers.MakeRole(
                         *this, {.Type = EBagItemType::Hero, .Id = entry.HeroID, .Star = entry.Quality, .IsBuy = true}),
                     BagGrid::Place::Apart);
        Fighter* hero = CreateHero(*this, role, places[i], ECamp::Opponent);
        if (!hero) continue;
        ResetEntityInfo(*this, *hero, entry);
        Fortify(*hero, wellOfRivals);
        ShowBond(*this, *hero);
    }
    Raise(ECamp::Opponent);
}

// ---- A round ----

double PVPBattle::Raise(ECamp camp) const {
    auto& wall = fighters.Wall(camp)->attributes;
    const double before = wall.GetValueF(AttrType::MaxHP);
    wall.SetValue(AttrType::MaxHP, before * GetWallHPRate());
    wall.SetValue(AttrType::HP, wall.GetValueF(AttrType::MaxHP));
    return before;
}

void PVPBattle::OnLifeChanged(Fighter& hero, double change) {
    Fighter* wall = fighters.Wall(hero.camp);
    if (change >= 0 || !wall || wall->IsDead() || !InBattle()) return;
    const double shielded = std::min(wall->attributes.GetValueF(AttrType::ShieldHP), -change);
    if (shielded > 0) Add(*this, *wall, AttrType::ShieldHP, -shielded);
    Add(*this, *wall, AttrType::HP, change + shielded);  // nothing has struck the wall itself
    if (wall->IsDead() && !fallen_) fallen_ = hero.camp;
}

// Halfway everybody strikes harder, so that the clock alone decides nothing.
eng::Task<> PVPBattle::PowerUp() {
    const std::int64_t at = now + Setting(GlobalConfig::PvPPowerUpTime) * 1000;
    if (at >= endsAt) co_return;
    co_await eng::until([this, at] { return now >= at; });
    powerUp_ = Setting(GlobalConfig::PvPPowerUp);
    for (const Group side : {Group::Heroes, Group::OpponentHeroes})
        for (Fighter* hero : fighters.All(side))
            if (hero->isActive) Add(*this, *hero, AttrType::DmgInc, powerUp_);
}

// It counts from here on, whatever happens to the game.
void PVPBattle::EndRound(RoundEnd end, std::int64_t ms) {
    const bool isWon = end == RoundEnd::Won;
    lastRound_ = end;
    won_ += isWon;
    decided_++;
    PvPManager::Ins().OnWaveEnd(isWon);
    LocalDataManager::Ins().CheckSave();
    if (IsDecided()) return;  // the report of the whole duel tells of the last round
    const Fighter* wall = fighters.Wall();
    TASDK::Ins().Track(ta::PvPWaveResult{.fence_hp = wall ? wall->Value(AttrType::MaxHP) : 0,
                                         .pvp_wave_win_num = won_,
                                         .pvp_retry_num = GetCurHp(),
                                         .pvp_wave_win = isWon,
                                         .pvp_wave_time = int(ms / 1000) - 1,  // its first second is 0, as in all waves
                                         .pvp_wave_match_self = Myself.CP,
                                         .pvp_wave_match_enemy = Rival.CP,
                                         .awaked_skill_id = bag.GetBagRoleBondsSkillListIds(*this)});
}

// Without what the round itself has given to heroes and wall: whoever meets them gives it anew.
void PVPBattle::Upload(bool isWon, int lives) const {
    Oppoents garden;
    for (const Fighter* hero : fighters.All(Group::Heroes)) {
        if (!hero->isActive) continue;
        garden.Add(*hero);
        garden._opponents.back().Attribute[int(AttrType::DmgInc)] -= powerUp_;
    }
    const Fighter* wall = fighters.Wall();
    if (garden._opponents.empty() || !wall) return;
    garden.Add(*wall, eng::toInt(wall->attributes.GetValueF(AttrType::MaxHP) / GetWallHPRate()));
    eng::App::current().tasks.start(Send(id_, Round(), isWon, lives, garden.ToJSON()));
}

void PVPBattle::GiveUp() {
    if (IsFinished()) return;
    if (InBattle() && decided_ == Round()) Upload(false, GetCurHp() - 1);  // else this round has been sent
    lastRound_ = RoundEnd::None;
    ClearWaveData();
    tasks_.cancel();
    tasks_.start(Settle(EBattleState::Lose));
}

namespace {
const Listed kind{BattleKind{.type = CombatType::PVP, .make = [](int) -> std::unique_ptr<BaseBattle> {
                                 const auto* row =
                                     TableManager::Ins().Row<PvPLevelCfg>(GameConfig::PVPConfig::PVPCommonLevelId);
                                 return row ? std::make_unique<PVPBattle>(*row) : nullptr;
                             }}};
}
}
