#include "battle/Duel.h"
#include "engine/play/test.h"

using namespace DAded;

TEST_F(Duel, APestBitesTheWallInItsOwnRhythm) {
    Pest(nibbler, {0, -2.5f});
    const int life = wall->Value(AttrType::HP);
    Run(.38f);
    EXPECT_EQ(wall->Value(AttrType::HP), life);
    Run(.1f);
    EXPECT_EQ(wall->Value(AttrType::HP), life - 8);
    Run(3);
    EXPECT_EQ(wall->Value(AttrType::HP), life - 24);
}

TEST_F(Duel, WhatIsThrownHurtsWhenItIsThere) {
    constexpr int slinger = 10025;
    Pest(slinger, {2, 3});
    const int life = wall->Value(AttrType::HP);
    Run(.8f);
    EXPECT_EQ(wall->Value(AttrType::HP), life) << "it is on its way";
    Run(.15f);
    EXPECT_EQ(wall->Value(AttrType::HP), life - 10);
    Run(4);
    EXPECT_EQ(wall->Value(AttrType::HP), life - 30) << "its flight costs no time";
}

TEST_F(Duel, WhoFallsWhileHeWindsUpStrikesNobody) {
    Fighter& boss = Pest(grumble, {0, -2.5f});
    const int life = wall->Value(AttrType::HP);
    while (battle.effects.Warnings(battle).empty()) Run(.02f);
    Run(.3f);
    Set(battle, boss, AttrType::HP, 0);
    Run(.6f);
    EXPECT_EQ(wall->Value(AttrType::HP), life);
}

TEST_F(Duel, ASkillMayDoWithoutAGesture) {
    for (const int gestures : {0, 1}) {
        battle.fighters.Start(*hero, DoSkill(battle, {With(SkillCfg{.AnimCount = gestures})}));
        Run(.1f);
        EXPECT_EQ(hero->playing.number, gestures);
    }
}

TEST_F(Duel, WhatStrikesAllAtOnceGoesOffAlsoWhenNobodyIsThere) {
    constexpr int tangle = 50103, thorns = 50101;
    AddSkill(battle, *hero, tangle);
    AddSkill(battle, *hero, thorns);
    Run(15.1f);
    EXPECT_TRUE(hero->skills[0].wasCast);
    EXPECT_FALSE(hero->skills[1].wasCast) << "it waits for somebody";
}

TEST_F(Duel, AFireBitesThreeTimesAndArmourDoesNotHelp) {
    Fighter& pest = Pest(shellback);
    const int life = pest.Value(AttrType::HP);
    AddBuff(battle, pest, fire, With(spit));
    std::vector<int> lost;
    for (int i = 0; i < 5; i++) {
        Run(1);
        lost.push_back(life - pest.Value(AttrType::HP));
    }
    EXPECT_EQ(lost, (std::vector{35, 70, 105, 105, 105}));
    EXPECT_TRUE(pest.buffs.empty());
    EXPECT_EQ(battle.result.heroes.at(0).damage, 105);
}

TEST_F(Duel, ABurdenTakesBackExactlyWhatItChanged) {
    Fighter& pest = Pest(nibbler);
    constexpr int slippery = 206, vines = 211;
    AddBuff(battle, pest, slippery, With(spit));
    AddBuff(battle, pest, vines, With(spit));
    EXPECT_EQ(pest.Value(AttrType::SlowDown), 5500);
    Run(1);
    AddBuff(battle, pest, slippery, With(spit));  // the new one takes the place of the old one
    EXPECT_EQ(pest.Value(AttrType::SlowDown), 5500);
    Run(1.1f);
    EXPECT_EQ(pest.Value(AttrType::SlowDown), 2500);
    Run(2);
    EXPECT_EQ(pest.Value(AttrType::SlowDown), 0);
}

TEST_F(Duel, LifeFollowsItsMostAndHealingItsBonus) {
    using enum AttrType;
    wall->attributes.SetValue(MaxHP, 100);
    wall->attributes.SetValue(HP, 80);
    Add(battle, *wall, MaxHP, 50);
    EXPECT_EQ(wall->Value(HP), 130);
    Add(battle, *wall, MaxHP, -100);
    EXPECT_EQ(wall->Value(HP), 50);
    Set(battle, *wall, MaxHP, 200);
    EXPECT_EQ(wall->Value(HP), 50);
    Add(battle, *wall, HealAdd, 5000);
    EXPECT_EQ(Add(battle, *wall, HP, 40), 60);
    EXPECT_EQ(Add(battle, *wall, HP, 100), 90);
    Set(battle, *wall, MaxSheildHP, 3000);
    EXPECT_EQ(Add(battle, *wall, ShieldHP, 500), 60);
    EXPECT_EQ(Add(battle, *wall, Frozen, 1), 0) << "walls don't freeze";
}

TEST_F(Duel, APestBeatenByFirePassesThePodOn) {
    AddSkill(battle, *hero, 50202);
    Fighter& first = Pest(nibbler);
    Pest(shellback, {1, 2});
    Strike(battle, With(spit), first);
    ASSERT_TRUE(first.IsDead());  // the blow was enough: nobody burnt to death
    EXPECT_EQ(first.buffs.size(), 2u);

    Fighter& second = Pest(nibbler, {-1, 2});
    second.attributes.SetValue(AttrType::HP, 110);
    Strike(battle, With(spit), second);
    EXPECT_EQ(second.Value(AttrType::HP), 10);
    EXPECT_EQ(hero->playing.number, 0);
    Run(1.1f);
    EXPECT_TRUE(second.IsDead());
    EXPECT_TRUE(second.isDeathTold);
    EXPECT_EQ(hero->playing.number, 1) << "he throws again";
}

TEST_F(Duel, HasteMovesAHeroFasterAndAPestOnlyGoesOnSooner) {
    const int lunge = Own(SkillCfg{.SkillCD = 1000, .SkillActionType = 1, .SkillType = int(ESkillType::Trajectory)});
    for (Fighter* who : {hero, &Pest(nibbler)}) {
        who->attributes.SetValue(AttrType::AtkSpeed, 5000);
        const Skill& skill = *AddSkill(battle, *who, lunge);
        battle.fighters.Start(*who, Prepare(battle, {{who->id, skill.row, skill.instance}}));
        Run(.04f);
        EXPECT_EQ(who->playing.gesture, "attack");
        EXPECT_EQ(who->playing.tempo, who == hero ? 1.5f : 1);
        EXPECT_EQ(skill.clip, int(who->body->clips->length("attack") / 1.5f * 1000));
    }
}

TEST_F(Duel, WhoWaitsForHisTurnAimsAtSomebodyWhoIsLeft) {
    Fighter& near = Pest(shellback, {-3, 0});
    const Fighter& far = Pest(shellback, {3, 2});
    AddSkill(battle, *hero, puddle)->isReady = true;
    battle.counts.releases = 1;           // somebody else has just begun
    eng::ins<eng::Random>().script({1});  // as long as he may have to wait
    Run(.04f);
    Set(battle, near, AttrType::HP, 0);
    Run(.2f);
    ASSERT_FALSE(battle.shots.All().empty());
    EXPECT_EQ(battle.shots.All().front().at, far.HitPoint());
}

TEST_F(Duel, ASparkJumpsFromOneToTheNextAndNeverBack) {
    constexpr int spark = 50501;
    using enum AttrType;
    std::vector<Fighter*> pests;
    for (int i = 0; i < 6; i++) pests.push_back(&Pest(shellback, {float(i - 2), 2 + i * .1f}));
    hero->attributes.SetValue(CatapultDmgInc, 1000);
    AddSkill(battle, *hero, spark);
    Run(3.4f);
    std::vector<int> hurt;
    for (const Fighter* pest : pests) hurt.push_back(620 - pest->Value(HP));
    EXPECT_EQ(hurt, (std::vector{40, 50, 60, 70, 0, 0}));
}

TEST_F(Duel, AJetGrowsStrongerOnTheSameSoftTarget) {
    constexpr int jet = 50801, cloudburst = 50803;
    Fighter& pest = Pest(nibbler);
    for (const AttrType type : {AttrType::MaxHP, AttrType::HP}) pest.attributes.SetValue(type, 1000);
    pest.attributes.SetValue(AttrType::SkillDmgInc, 1);
    std::vector<int> lost;
    for (int skill : {jet, jet, jet, cloudburst}) {
        const int life = pest.Value(AttrType::HP);
        Strike(battle, With(skill), pest);
        lost.push_back(life - pest.Value(AttrType::HP));
    }
    EXPECT_EQ(lost, (std::vector{62, 68, 74, 180}));
}

// As its card says.
TEST_F(Duel, AJetStrikesFourTimesASecond) {
    constexpr int jet = 50801;
    Fighter& pest = Pest(slimer);
    for (const AttrType type : {AttrType::MaxHP, AttrType::HP}) pest.attributes.SetValue(type, 1000);
    AddSkill(battle, *hero, jet)->isReady = true;
    Run(4);
    EXPECT_EQ(pest.Value(AttrType::HP), 1000 - 2 * 4 * 62);
}

TEST_F(Duel, TheFirstOfAnOrderGoesFirstAndTheFrozenStop) {
    AddSkill(battle, *hero, 50401);
    AddSkill(battle, *hero, 50403);
    for (Skill& skill : hero->skills) skill.isReady = true;
    Run(.1f);
    EXPECT_EQ(battle.fighters.All(Group::Summons).size(), 2u);
    Set(battle, *hero, AttrType::Frozen, 1);  // during the first cast
    Run(2);
    EXPECT_EQ(battle.fighters.All(Group::Summons).size(), 2u);
    Set(battle, *hero, AttrType::Frozen, 0);
    Run(.1f);
    EXPECT_EQ(battle.fighters.All(Group::Summons).size(), 8u);
}

TEST_F(Duel, WhoIsReadyToSpinDoesNotGnawFirst) {
    constexpr int weaver = 10012;
    Fighter& pest = Pest(weaver, {0, -2.5f});
    for (Skill& skill : pest.skills) skill.isReady = true;
    const int life = wall->Value(AttrType::HP);
    Run(.8f);
    EXPECT_EQ(wall->Value(AttrType::HP), life);
    Run(2);
    EXPECT_EQ(hero->Value(AttrType::CobwebBinding), 1);
    EXPECT_LT(wall->Value(AttrType::HP), life);
}

TEST_F(Duel, AfterEightSeedsComesAFan) {
    constexpr int helping = 50602;
    AddSkill(battle, *hero, helping);
    Fighter& pest = Pest(shellback);
    const Cast attack{With(spit)};
    for (int i = 0; i < 7; i++) Strike(battle, attack, pest);
    BeginAttack(battle, attack);
    Run(.1f);
    EXPECT_EQ(hero->playing.number, 0);
    Strike(battle, attack, pest);
    BeginAttack(battle, attack);
    BeginAttack(battle, attack);  // counted anew
    Run(.1f);
    EXPECT_EQ(hero->playing.number, 1);

    // The fan counts, too: its ninth hit brings one more, not one without end.
    for (int i = 0; i < 9; i++) Strike(battle, With(helping), pest);
    BeginAttack(battle, Cast{With(helping)});
    Run(.1f);
    EXPECT_EQ(hero->playing.number, 2);
}

TEST_F(Duel, AFanKeepsToItsTargetUntilItHasFallen) {
    constexpr int helping = 50602;
    AddSkill(battle, *hero, helping);
    const auto isStruck = [&](Fighter& pest) {
        const int life = pest.Value(AttrType::HP);
        Tell(battle, *hero, {.type = ConditionType::AttackCount, .attacker = hero, .now = 8});
        Run(1);
        return pest.Value(AttrType::HP) < life;
    };
    Fighter& first = Pest(grumble, {-3, 2});
    EXPECT_TRUE(isStruck(first));
    Fighter& nearer = Pest(grumble, {3, 0});
    EXPECT_TRUE(isStruck(first));
    EXPECT_FALSE(isStruck(nearer));
    Set(battle, first, AttrType::HP, 0);
    EXPECT_TRUE(isStruck(nearer));
}

TEST_F(Duel, ATeamBuffStaysOnItsOwnSide) {
    constexpr int nectar = 50402;
    Fighter& other = battle.fighters.Create(Group::OpponentHeroes, "Prefabs/X_Prefab/Heros/hero_Tulip_1", {0, 4});
    other.type = EntityType::HERO;
    other.camp = ECamp::Opponent;
    AddSkill(battle, other, nectar);
    Tell(battle, other, {.type = ConditionType::WaveStart});
    EXPECT_EQ(other.Value(AttrType::AtkSpeed), 600);
    EXPECT_EQ(hero->Value(AttrType::AtkSpeed), 0);
}

TEST_F(Duel, ACardAgainstAllPestsMeansTheOtherSidesHeroesAndNotTheirWall) {
    ZavUroz::SkillListCfg card;
    card.SkillEffectType = {{2, 2}};
    card.AttributePara = {By(AttrType::LuckyValue, 1)};
    const Fighter &foe = Hero({0, 4}, ECamp::Opponent), &otherWall = *CreateWall(battle, {0, 5}, ECamp::Opponent);
    const Fighter& pest = Pest(nibbler);
    battle.cards.DoSkillList(battle, Own(card));
    for (const auto& [who, times] : {std::pair{&foe, 1}, {&pest, 1}, {&otherWall, 0}, {hero, 0}, {wall, 0}})
        EXPECT_EQ(Heard(*who), times);
}

TEST_F(Duel, WhoComesLaterGetsAllSharesOfACardAtOnce) {
    ZavUroz::SkillListCfg card;
    card.SkillEffectType = {{2, 2}};
    card.AttributePara = {By(AttrType::MaxHP, 5000, AttrParamFlag::CurPercent)};
    const int id = Own(card);
    const Fighter& pest = Pest(nibbler);
    const double usual = pest.attributes.GetValueF(AttrType::MaxHP);
    for (int i = 0; i < 2; i++) battle.cards.DoSkillList(battle, id);
    EXPECT_EQ(pest.attributes.GetValueF(AttrType::MaxHP), usual * 2.25) << "each time half of what he has";
    EXPECT_EQ(Pest(nibbler).attributes.GetValueF(AttrType::MaxHP), usual * 2);
}

TEST_F(Duel, CardsChangeASkillForOneSideAndAtOnce) {
    const SkillRow& own = *battle.skills.Row(spit);
    ZavUroz::SkillListCfg card;
    card.SkillEffectPara = {{"DelayShotTime", "2"}, {"AttrDamage", "1"}};
    card.SkillEffectPara2 = "100#17;3;5000";
    battle.skills.UpdateSkillModify(card, spit, false);
    card.SkillEffectPara.pop_back();
    battle.skills.UpdateSkillModify(card, spit, false);
    EXPECT_EQ(own.DelayShotTime, 200);
    EXPECT_EQ(own.AttrDamage, (ZavUroz::Ints{17, 3, 5000}));
    EXPECT_EQ(battle.skills.Row(spit, true)->DelayShotTime, 0);
    EXPECT_EQ(battle.skills.Row(spit, Hero({0, 4}, ECamp::Opponent))->DelayShotTime, 0);
    EXPECT_EQ(battle.skills.Row(spit, *hero), &own);
}

// What the tables promise about fights.
// From the last row of beds, across the whole field, at the highest place where he aims at somebody
TEST_F(Duel, EveryHeroReachesWhomHeAimsAt) {
    for (const auto& row : Tessel::TableManager::Ins().Rows<ZavUroz::HeroCfg>()) {
        if (row.ID % 1000 != 1 || row.SkilledID.empty()) continue;
        const auto role = battle.offers.MakeRole(battle, {.Type = EBagItemType::Hero, .Id = row.ID, .Star = 1});
        const Vec2 bed = battle.map.GenFloors(12).back();
        for (const float side : {-4.f, 4.f}) {
            SCOPED_TRACE(fmt::format("{} from {} to {}", row.ID, bed.x, side));
            battle.fighters.ReleaseAll(Group::Heroes);
            Fighter& shooter = *CreateHero(battle, role, bed);
            Fighter& pest = Pest(slimer, {side, TargetFactory::sight});
            const auto own = std::ranges::find_if(shooter.skills, [](auto& skill) { return skill.row->AttRange > 0; });
            if (own == shooter.skills.end()) continue;  // he calls others
            const Chosen chosen(battle.targets);
            while (pest.at.y > wall->at.y && (*chosen).empty()) {
                pest.at.y -= .05f;
                battle.fighters.PlaceBodies();
                battle.targets.GetAttackTargets(battle, {{shooter.id, own->row, 1}}, *chosen);
            }
            ASSERT_FALSE((*chosen).empty());
            for (const AttrType life : {AttrType::MaxHP, AttrType::HP}) Set(battle, pest, life, 100000);
            Run(10);
            EXPECT_LT(pest.Value(AttrType::HP), 100000) << "at " << pest.at.y;
            for (const Group group : {Group::Monsters, Group::Summons}) battle.fighters.ReleaseAll(group);
        }
    }
}

TEST_F(Duel, NobodyAimsAtWhomHeCannotHitOrSee) {
    const auto aimedAt = [&](int skill) {
        const Chosen chosen(battle.targets);
        battle.targets.GetAttackTargets(battle, {With(skill)}, *chosen);
        return (*chosen).empty() ? FighterId{} : (*chosen).front();
    };
    Fighter& far = Pest(nibbler, {0, TargetFactory::sight + .1f});
    battle.targets.ManualOperationTarget = far.id;
    EXPECT_EQ(aimedAt(spit), FighterId{});
    far.at.y = 2;
    EXPECT_EQ(aimedAt(spit), far.id);

    Fighter& flyer = Pest(nibbler, {0, 0});
    Set(battle, flyer, AttrType::MovementPattern, 1);
    battle.targets.ManualOperationTarget = flyer.id;
    EXPECT_EQ(aimedAt(spit), flyer.id);
    EXPECT_EQ(aimedAt(puddle), far.id);
}

TEST_F(Duel, AnOwlMarksTheFirstOfThoseWhomItPutsToSleep) {
    constexpr int owl = 10024;
    for (float x : {-2.f, -1.f, 1.f, 2.f}) Hero({x, -4});
    Pest(owl);
    const auto marks = [&] { return battle.effects.Warnings(battle); };
    for (int i = 0; i < 500 && marks().empty(); i++) Run(.02f);
    ASSERT_EQ(marks().size(), 1u);
    Run(.3f);
    battle.fighters.Release(*battle.fighters.Get(marks()[0].target));
    while (!marks().empty()) Run(.02f);
    Run(.04f);
    int asleep = 0;
    for (const Fighter* each : battle.fighters.All(Group::Heroes)) asleep += each->isActive && !CanAttack(*each);
    EXPECT_EQ(asleep, 1) << "the second one, and nobody in place of the first";
}

TEST_F(Duel, WhoComesDuringAWindUpIsStruckUnlessOthersWereWarned) {
    for (const int warning : {0, 202}) {
        battle.fighters.Start(*hero, DoSkill(battle, {With(SkillCfg{.ChargeTime = 500,
                                                                    .AttrDamage = By(AttrType::BasicAtk, 10),
                                                                    .SkillType = int(ESkillType::SelectTargets),
                                                                    .AttRange = 12,
                                                                    .TargetType = 1,
                                                                    .FilterCondition = {2, 9},
                                                                    .WarningEffect = warning})}));
        Run(.2f);
        const Fighter& late = Pest(shellback);
        Run(.5f);
        EXPECT_EQ(late.Value(AttrType::HP) < late.Value(AttrType::MaxHP), !warning);
    }
}

TEST_F(Duel, AsManyComeDownAtAMarkerAsTheSkillSays) {
    Blow blow =
        With(SkillCfg{.SkillType = int(ESkillType::DropMonster), .TypeParams = {3, 2, 0}, .SkillPosition = 105});
    Fighter& boss = Pest(grumble);
    blow.by = boss.id;
    const auto cast = [&] {
        battle.fighters.Start(boss, DoSkill(battle, {blow}));
        Run(3);
        return battle.fighters.All(Group::Monsters).size();
    };
    EXPECT_EQ(cast(), 5u);
    EXPECT_EQ(std::ranges::count(battle.fighters.All(Group::Monsters), EntityType::Elite, &Fighter::type), 2);
    while (battle.fighters.All(Group::Monsters).size() < 28) Pest(nibbler);
    EXPECT_EQ(cast(), 33u) << "there was room for one: bosses don't count";
    EXPECT_EQ(cast(), 33u);
}

TEST_F(Duel, WhoIsOnHisWayDownComesAlsoWhenHisBossHasFallen) {
    Blow blow = With(SkillCfg{.SkillType = int(ESkillType::DropMonster), .TypeParams = {3, 2}, .SkillPosition = 105});
    for (const int come : {5, 0}) {
        Fighter& boss = Pest(grumble);
        blow.by = boss.id;
        battle.fighters.Start(boss, DoSkill(battle, {blow}));
        Run(.3f);
        battle.fighters.Release(boss);
        if (!come) battle.BattleState = EBattleState::CombineHero;  // that was the last one: the player packs
        Run(3);
        EXPECT_EQ(std::ranges::count_if(battle.fighters.All(Group::Monsters), &Fighter::isActive), come);
        battle.fighters.ReleaseAll(Group::Monsters);
    }
}

TEST_F(Duel, WhoIsThrownByHisBossIsThereWhenTheFlightIsOver) {
    constexpr int hen = 10019, peep = 10018;
    Blow blow = With(SkillCfg{.SkillType = int(ESkillType::Summon), .TypeParams = {peep, 1, 1.5f}});
    Fighter& caster = Pest(hen);
    blow.by = caster.id;
    eng::ins<eng::Random>().script({1});  // as far away as he may be: 3 units, at 3 a second
    battle.fighters.Start(caster, DoSkill(battle, {blow}));
    Run(.1f);
    const Fighter& thrown = *battle.fighters.All(Group::Monsters).back();
    for (const bool isThere : {false, true}) {
        EXPECT_EQ(thrown.march.isAllowed && thrown.size > 0, isThere);
        Run(1);
    }
}

TEST_F(Duel, WhoHasWoundUpRunsAtTheWall) {
    Fighter& pest = Pest(nibbler);
    Blow blow = With(SkillCfg{.ChargeTime = 200, .SkillType = int(ESkillType::Charge)});
    blow.by = pest.id;
    battle.fighters.Start(pest, DoSkill(battle, {blow}));
    Run(.4f);
    EXPECT_EQ(pest.playing.loop, "rush");
    LetGo(battle, pest);  // he is there
    Run(.1f);
    EXPECT_EQ(pest.playing.loop, "walk");
}

TEST_F(Duel, OneComesDownAtEachMarkerOfARowAndBeforeEachGarden) {
    for (const auto& [position, pests] : {std::pair{105, 1}, {112, 3}, {1061, 1}, {1062, 2}}) {
        Fighter& caster = Pest(grumble);
        Blow blow = With(SkillCfg{.ChargeTime = 200,
                                  .SkillType = int(ESkillType::SummonMulti),
                                  .TypeParams = {nibbler, 1},
                                  .SkillPosition = position,
                                  .WarningEffect = 202});
        blow.by = caster.id;
        battle.fighters.Start(caster, DoSkill(battle, {blow}));
        Run(.1f);
        EXPECT_TRUE(battle.effects.Warnings(battle).empty()) << "nobody is struck there";
        Run(.5f);
        EXPECT_EQ(std::ranges::count_if(battle.fighters.All(Group::Monsters), &Fighter::isActive), pests);
        battle.fighters.ReleaseAll(Group::Monsters);
    }
}

// It needs nobody to be laid, strikes who walks in, and is gone with its skill.
TEST_F(Duel, ATrapLiesWhereItsSkillSaysForAsLongAsThatIsKnown) {
    const int trap = Own(SkillCfg{.SkillCD = 100,
                                  .AutoRelease = 1,
                                  .AttrDamage = By(AttrType::BasicAtk, 10),
                                  .SkillActionType = 1,
                                  .SkillType = int(ESkillType::AreaBuff),
                                  .SkillPosition = 105,
                                  .TargetType = 1,
                                  .BulletConfig = {"N_Puddle"}});
    const Vec2 place = battle.map.Marker(105, ECamp::Player).front();
    AddSkill(battle, *hero, trap);
    Run(.5f);
    ASSERT_FALSE(battle.shots.All().empty());
    EXPECT_EQ(battle.shots.All().front().at, place);
    const Fighter& pest = Pest(slimer, place);
    Run(.1f);
    EXPECT_LT(pest.Value(AttrType::HP), pest.Value(AttrType::MaxHP));
    RemoveSkill(battle, *hero, trap);
    Run(.04f);
    EXPECT_TRUE(battle.shots.All().empty());
}

TEST_F(Duel, WhoWadesIsSlowedDownAndNotStruck) {
    constexpr int millPuddle = 10202;
    Fighter &pest = Pest(slimer), &puddle = *CreateMapEntity(battle, millPuddle, pest.at);
    Strike(battle, {puddle.id, puddle.skills[0].row, 1}, pest);
    EXPECT_EQ(std::ranges::count(battle.effects.OfThisFrame(), Cue::Number, &Cue::kind), 0);
    EXPECT_GT(pest.Value(AttrType::SlowDown), 0);
}

TEST_F(Duel, ARainComesDownAgainAndAgain) {
    constexpr int splash = 150, blaze = 151;
    battle.fighters.Start(*hero, DoSkill(battle, {With(SkillCfg{.SkillType = int(ESkillType::ContinuousSkill),
                                                                .TypeParams = {3, 500},
                                                                .SkillPosition = 105,
                                                                .SkillEffect = {splash, blaze}})}));
    std::vector<int> seen;
    for (int i = 0; i < 100; i++) {
        Run(.02f);
        const auto cues = battle.effects.OfThisFrame();
        seen.push_back(int(std::ranges::count(cues, Cue::Effect, &Cue::kind)));
    }
    EXPECT_EQ(std::ranges::count(seen, 2), 3);
    EXPECT_EQ(std::ranges::count(seen, 0), 97);
}

TEST_F(Duel, ARainComesDownOnItsTargetsAlsoWhereItFollowsAnotherSkill) {
    const Vec2 struck{-3, 1};
    const Fighter& pest = Pest(shellback);
    for (const auto& [position, place] : {std::pair{1, pest.HitPoint()}, {2, struck}}) {
        Cast cast{With(SkillCfg{.SkillType = int(ESkillType::ContinuousSkill),
                                .TypeParams = {1, 500},
                                .SkillPosition = position,
                                .AttRange = 12,
                                .TargetType = 1,
                                .FilterCondition = {2, 1},
                                .SkillEffect = {150}})};
        cast.place = struck;
        battle.fighters.Start(*hero, DoSkill(battle, cast));
        Run(.02f);
        while (battle.effects.OfThisFrame().empty()) Run(.02f);
        EXPECT_EQ(battle.effects.OfThisFrame().front().at, place);
    }
}

TEST_F(Duel, AVolleyMayLeaveWhomItMeansForTheOthers) {
    const Fighter &main = Pest(shellback, {-1, 1}), &other = Pest(shellback, {1, 3});
    Cast cast{With(SkillCfg{.AttrDamage = By(AttrType::BasicAtk, 10),
                            .SkillType = int(ESkillType::PumpkinBulletSkill),
                            .AttRange = 12,
                            .TargetType = 1,
                            .FilterCondition = {2, 1},
                            .BulletConfig = {"N_Lance"}})};
    cast.targets = {main.id};
    battle.fighters.Start(*hero, DoSkill(battle, cast));
    Run(1);
    EXPECT_LT(other.Value(AttrType::HP), other.Value(AttrType::MaxHP));
}

TEST_F(Duel, ASkillMayBringAnotherOneAlongAndGoOffWhenNothingElseCan) {
    const auto blow = [&](int damage, IntRows brings, int goesOffAnyway) {
        return Own(SkillCfg{.ComboSklls = std::move(brings),
                            .SkillCD = 100,
                            .AutoRelease = 1,
                            .AttrDamage = By(AttrType::BasicAtk, damage),
                            .SkillActionType = 1,
                            .SkillType = int(ESkillType::SelectTargets),
                            .AttRange = 12,
                            .TargetType = 1,
                            .FilterCondition = {2, 1},
                            .ArmsSkill = goesOffAnyway});
    };
    constexpr int always = 1;
    const Fighter& pest = PestOf(1000);
    AddSkill(battle, *hero, blow(500, {}, 0));
    AddSkill(battle, *hero, blow(10, {{always, blow(1, {}, 0)}}, 1));
    hero->attributes.SetValue(AttrType::CanNotAttack, 1);
    Run(.18f);
    EXPECT_EQ(pest.Value(AttrType::HP), 1000 - 11);
    AddSkill(battle, *hero, blow(500, {}, 0), ESkillSourceType::SpecialSkill)->isReady = true;
    Run(.2f);
    EXPECT_EQ(pest.Value(AttrType::HP), 1000 - 11) << "a special one takes the turn, even in vain";
}

TEST_F(Duel, AShockWaveDoesNotWaitForItsCooldown) {
    constexpr int hug = 50103;
    const Fighter& pest = Pest(shellback);
    DoShockWaveSkill(battle, *hero);
    Run(.2f);
    EXPECT_EQ(pest.Value(AttrType::Dizziness), 0) << "he does not know it";
    AddSkill(battle, *hero, hug);
    DoShockWaveSkill(battle, *hero);
    Run(.2f);
    EXPECT_EQ(pest.Value(AttrType::Dizziness), 1);
}

TEST_F(Duel, TwoWeaponsMayBringTheSameSkillAndStayAsLongAsTheyAreHeld) {
    EXPECT_TRUE(AddSkill(battle, *hero, spit));
    for (int i = 0; i < 2; i++) EXPECT_TRUE(AddSkill(battle, *hero, spit, ESkillSourceType::Equip));
    EXPECT_FALSE(AddSkill(battle, *hero, spit));
    for (int i = 0; i < 2; i++) RemoveSkill(battle, *hero, spit);
    Run(.02f);
    EXPECT_EQ(hero->skills.size(), 2u);
}

TEST_F(Duel, OnlyWhatFliesStraightAheadNeedsNobody) {
    for (const auto& [kind, shots] : {std::pair{ESkillType::DirShoot, 1u}, {ESkillType::Trajectory, 0u}}) {
        battle.fighters.Start(*hero,
                              DoSkill(battle, {With(SkillCfg{.SkillType = int(kind), .BulletConfig = {"N_Lance"}})}));
        Run(.1f);
        EXPECT_EQ(battle.shots.All().size(), shots);
        battle.shots.Clear();
    }
}

TEST_F(Duel, LadybirdsStrikeAsHardAsCardsMakeTheirTulip) {
    constexpr int ladybird = 10011;
    Pest(grumble);
    const auto bite = [&](Values bonus) {
        Fighter& tulip = Hero({1, -4});
        Give(tulip, bonus);
        Fighter& helper = *CreateSummon(battle, ladybird, {}, tulip);
        Fighter& pest = *battle.fighters.All(Group::Bosses).front();
        Set(battle, pest, AttrType::Burning, 1);
        const int life = pest.Value(AttrType::HP);
        Strike(battle, {helper.id, helper.skills[0].row, 1}, pest);
        return life - pest.Value(AttrType::HP);
    };
    EXPECT_EQ(bite({}), 115);
    EXPECT_EQ(bite({{AttrType::NormalMonsterDamage, 2000}}), 115);
    EXPECT_EQ(bite({{AttrType::BossDamage, 2000}}), 138);
    EXPECT_EQ(bite({{AttrType::EnemyBurningHurtAdd, 2000}}), 138);
}

TEST_F(Duel, ALadybirdThatAPestHasCalledIsAPestAndNoBoss) {
    constexpr int ladybird = 10011;
    Fighter& caller = Pest(nibbler);
    Blow blow = With(SkillCfg{.SkillType = int(ESkillType::Summon), .TypeParams = {ladybird, 1, 0}});
    blow.by = caller.id;
    battle.fighters.Start(caller, DoSkill(battle, {blow}));
    Run(.1f);
    ASSERT_EQ(battle.fighters.All(Group::Monsters).size(), 2u);
    EXPECT_EQ(battle.fighters.All(Group::Monsters).back()->type, EntityType::Monster);
}

// Her ladybirds lose life by themselves.
TEST_F(Duel, ATulipWithoutPestsHasDoneNothing) {
    const auto role = battle.offers.MakeRole(battle, {.Type = EBagItemType::Hero, .Id = 504001, .Star = 2});
    CreateHero(battle, role, {0, -5});
    Pest(nibbler);
    Run(4);
    battle.fighters.ReleaseAll(Group::Monsters);
    battle.result.heroes = {{.id = 504001}};
    Run(20);
    EXPECT_EQ(battle.result.heroes.front().damage, 0);
}

// His page says how much damage his skill does, so whoever changes one changes the other. Ladybirds strike for Tulip.
TEST_F(Duel, AHerosCardPromisesWhatHisSkillDoes) {
    constexpr int ladybirds = 50401, bite = 20020;
    auto& tables = Tessel::TableManager::Ins();
    for (const auto& row : tables.Rows<ZavUroz::HeroCfg>()) {
        if (row.SkillID.empty()) continue;
        const auto* card = tables.Row<SkillListCfg>(row.SkillID[0]);
        const int skill = card->SkillEffect.at(0);
        EXPECT_EQ(card->SkillTextPara, battle.skills.Row(skill == ladybirds ? bite : skill)->AttrDamage.at(2))
            << row.ID;
    }
}

TEST_F(Duel, EverySkillConditionAndBuffIsKnown) {
    auto& tables = Tessel::TableManager::Ins();
    const auto condition = [&](int id) { return tables.Find<ZavUroz::SkillConditionCfg>(id); };
    for (const auto& row : tables.Rows<ZavUroz::SkillCfg>()) {
        SCOPED_TRACE(row.ID);
        const SkillRow* skill = battle.skills.Row(row.ID);
        ASSERT_TRUE(skill) << "no such kind";
        for (int id : row.Condition) EXPECT_TRUE(condition(id)) << id;
        for (const auto& combo : row.ComboSklls) EXPECT_TRUE(condition(combo.at(0)) && battle.skills.Row(combo.at(1)));
        if (!row.NextId.empty()) EXPECT_TRUE(condition(row.NextId[0]) && battle.skills.Row(row.NextId.at(1)));
        for (const auto& buff : row.Buff) {
            ASSERT_GE(buff.size(), 2u) << "a buff without a condition never comes";
            EXPECT_TRUE(tables.Find<ZavUroz::XBuffCfg>(buff.back())) << buff.back();
            bool hasEvent = false;
            for (std::size_t i = 0; i + 1 < buff.size(); i++) {
                ASSERT_TRUE(condition(buff[i])) << buff[i];
                hasEvent |= condition(buff[i])->Type == int(ConditionSort::Event);
            }
            EXPECT_TRUE(hasEvent || row.SkillActionType != int(ESkillAction::Passive)) << "it would answer everything";
        }
    }
    for (const auto& row : tables.Rows<ZavUroz::SkillConditionCfg>()) {
        EXPECT_TRUE(row.Type >= 1 && row.Type <= 3) << row.ID;
        if (row.Type == int(ConditionSort::Event))
            EXPECT_TRUE(row.Condition >= 1 && row.Condition <= int(ConditionType::MonsterDead)) << row.ID;
    }
    for (const auto& row : tables.Rows<ZavUroz::XBuffCfg>()) {
        EXPECT_TRUE(row.OverlayType >= 1 && row.OverlayType <= 3) << row.ID;
        EXPECT_TRUE(row.RemoveTime >= 1 && row.RemoveTime <= int(EBuffRemoveType::MonsterExitState)) << row.ID;
        for (const auto& change : row.EffectParam)
            EXPECT_TRUE(change.size() == 3 && tables.Find<ZavUroz::AttributeCfg>(change[0])) << row.ID;
    }
}

// Tasks, figures, shots: whatever a cast makes goes again, whichever skill it is.
TEST_F(Duel, NothingIsLeftOfAThousandCasts) {
    int casts = 0;
    const auto castAll = [&] {
        eng::ins<eng::Random>().seed(1);  // so that the same guests come each time
        for (const auto& row : Tessel::TableManager::Ins().Rows<ZavUroz::SkillCfg>()) {
            Fighter& target = Pest(nibbler);
            const bool isOfPests = row.ID >= 20000 && row.ID < 30000;
            Fighter& caster = isOfPests ? Pest(nibbler, {0, -2.5f}) : *hero;
            Cast cast{{caster.id, battle.skills.Row(row.ID), ++battle.counts.skills}};
            cast.targets = {isOfPests ? wall->id : target.id};
            battle.fighters.Start(caster, DoSkill(battle, cast));
            casts++;
            Run(.1f);
            battle.fighters.ReleaseAll(Group::Monsters);
            battle.fighters.ReleaseAll(Group::Summons);
            battle.fighters.Sweep();
        }
        Run(15);  // until the last one has flown or lain its time
        battle.fighters.ReleaseAll(Group::Monsters);
        battle.fighters.Sweep();
    };
    castAll();
    const std::size_t before = app.alive();
    while (casts < 1000) castAll();
    EXPECT_EQ(app.alive(), before);
    EXPECT_TRUE(battle.shots.All().empty());
    EXPECT_EQ(battle.counts.depth, 0);
    EXPECT_EQ(battle.counts.releases, 0);
    for (const auto& line : eng::logged(eng::Level::Error)) ADD_FAILURE() << line;
}
