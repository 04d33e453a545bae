#include "ui/common/StoryWindow.h"

#include "data/TableManager.h"
#include "framework/PathConfig.h"
#include "framework/TesselLog.h"
#include "framework/UIManager.h"
#include "framework/WindowExample.h"
#include "meta/hero/HeroRoleManager.h"
#include "meta/settings/LanguageManager.h"
#include "meta/settings/SoundManager.h"
#include "ui/battle/XCommonTools.h"

#include <fmt/format.h>

namespace ZavUroz {

namespace {

constexpr int closesAfter = 300;  // ms
enum Side { Left = 1, Right };    // StoryCfg.Position

std::vector<int> Formation() {
    std::vector<int> heroes;
    for (const auto* hero : HeroRoleManager::Ins().GetAllHeroWithLocation())
        if (hero) heroes.push_back(int(hero->Cid));
    return heroes;
}

// The lines from this one on. Where the table leads back or nowhere, the dialogue is over.
std::vector<StoryStruct> LinesOf(int story) {
    std::vector<StoryStruct> lines;
    while (story) {
        const auto* row = TableManager::Ins().Find<StoryCfg>(story);
        if (!row || std::ranges::any_of(lines, [story](const auto& line) { return line.Story.ID == story; })) {
            eng::log(eng::Level::Error, fmt::format("A dialogue leads to line {}, which is {}", story,
                                                    row ? "told already" : "not there"));
            break;
        }
        lines.push_back({{}, {}, *row});
        story = row->NextID;
    }
    return lines;
}

// Lines that belong to nobody go round among these heroes. Nobody talks to himself.
void FindSpeakers(std::vector<StoryStruct>& lines, const std::vector<int>& heroes) {
    std::vector<const HeroCfg*> speakers;
    for (int id : heroes) {
        const auto* hero = TableManager::Ins().Row<HeroCfg>(id);
        const auto isSame = [hero](const auto* other) { return other->HeroName == hero->HeroName; };
        const auto speaks = [hero](const auto& line) { return line.Story.NameKey == hero->HeroName; };
        if (hero && std::ranges::none_of(speakers, isSame) && std::ranges::none_of(lines, speaks))
            speakers.push_back(hero);
    }
    if (speakers.empty()) return;
    eng::ins<eng::LookRandom>().shuffle(speakers);
    std::size_t next = 0;
    for (std::size_t i = 0; i < lines.size(); i++) {
        StoryCfg& row = lines[i].Story;
        if (!row.Character.empty()) continue;
        const auto* hero = speakers[next++ % speakers.size()];
        row.Character = DAded::XCommonTools::HeroFigure(hero->ID);
        row.NameKey = hero->HeroName;
        if (i && lines[i - 1].Story.Character == row.Character) row.Position = lines[i - 1].Story.Position;
    }
}

std::vector<StoryStruct> MakeDialogue(int story, const std::vector<int>& heroes) {
    auto lines = LinesOf(story);
    FindSpeakers(lines, heroes.empty() ? Formation() : heroes);
    auto& texts = LanguageManager::Ins();
    for (auto& [name, content, row] : lines) {
        if (!row.NameKey.empty()) name = texts.GetString(row.NameKey);
        if (!row.StoryLang.empty()) content = texts.GetStoryString(row.StoryLang);
    }
    return lines;
}

// A window that goes in the frame in which it was shown never hears what it was to tell.
eng::Task<> EndWith(eng::Task<> closed, eng::Answer<bool> isTold) {
    co_await std::move(closed);
    isTold.give(false);
}

}

WINDOW(Story, "StoryWin", UILayer::TopWin, CacheTime::Max)
EXAMPLE(Story, MakeDialogue(TableManager::Ins().Rows<StoryCfg>().at(0).ID, {}), eng::Answer<bool>{})

eng::Task<bool> TellStory(int story, std::vector<int> heroes) {
    const auto lines = MakeDialogue(story, heroes);
    if (lines.empty()) co_return false;
    const eng::Answer<bool> isTold;
    auto& windows = UIManager::Ins();
    // One that was shown in this frame has not heard yet what it is to tell.
    while (windows.GetWindow<StoryPresenter>() && !windows.GetWindow<StoryPresenter>()->IsLoadDone())
        co_await eng::nextFrame();
    eng::Scope closing;
    if (auto* open = windows.GetWindow<StoryPresenter>())
        open->StartStory(lines, isTold);
    else
        closing.start(EndWith(windows.ShowWindowAsync<StoryPresenter>(lines, isTold), isTold));
    co_return co_await isTold.get();
}

void StoryPresenter::OnCreated() {
    OnTap(*view->next, [this] { NewStroy(); });
    OnTap(*view->skip, [this] { End(); });
}

void StoryPresenter::StartStory(std::vector<StoryStruct> lines, eng::Answer<bool> isTold) {
    closing_.cancel();
    while (!isTold_.given()) {  // whoever waits for the interrupted one goes on first, and may begin another
        const auto interrupted = isTold_;
        interrupted.give(false);
    }
    isTold_ = isTold;
    lines_ = std::move(lines);
    index_ = 0;
    speakers_ = {};
    view->line->set({{"icon_left", ""}, {"icon_right", ""}});
    view->line->visible = view->skip->visible = true;
    NewStroy();
}

void StoryPresenter::OnClosed() {
    closing_.cancel();
    isTold_.give(false);
}

void StoryPresenter::NewStroy() {
    if (isTold_.given()) return;
    SoundManager::Ins().PlayEft(SoundNameDefine::ClickTheButton);
    if (index_ == lines_.size()) {
        TesselLog::Log("The dialogue has no more lines");
        return End();
    }
    Speak(lines_[index_++]);
}

void StoryPresenter::Speak(const StoryStruct& line) {
    const int side = line.Story.Position;
    if (side != Left && side != Right)
        return eng::log(eng::Level::Error, fmt::format("传入方向有误 (line {} has no side)", line.Story.ID));
    const bool isLeft = side == Left;
    const bool isNew = std::exchange(speakers_[!isLeft], line.Story.Character) != line.Story.Character;
    view->line->set({{"status", !isLeft},
                     {isLeft ? "icon_left" : "icon_right", PathDF::XCommon + line.Story.Character},
                     {"plate/name", line.Name},
                     {"bubble/text", line.Content}});
    view->line->get("plate").visible = !line.Name.empty();
    view->line->settle();
    view->line->transition("speak").play();
    view->line->transition(isLeft  ? isNew ? "left_comes" : "left_speaks"
                           : isNew ? "right_comes"
                                   : "right_speaks")
        .play();
}

void StoryPresenter::End() {
    if (isTold_.given()) return;
    view->line->visible = view->skip->visible = false;
    closing_.start(DelayCloseView());
    isTold_.give(true);  // last: the answer may begin the next dialogue
}

eng::Task<> StoryPresenter::DelayCloseView() {
    co_await eng::delay(closesAfter, eng::Clock::Real);
    Close();
}

}
