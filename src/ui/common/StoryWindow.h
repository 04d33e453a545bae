#pragma once

#include "framework/Window.h"
#include "meta/tables/TextTables.h"

namespace ZavUroz {

// Tells a dialogue of the table Story and ends with it. Lines of nobody in particular are spoken by these heroes
// (HeroCfg); unless some are named, by those of the formation. False: it was broken off, say by a change of scenes.
eng::Task<bool> TellStory(int story, std::vector<int> heroes = {});

// A line as it is shown. Its row is a copy, in which somebody speaks.
struct StoryStruct {
    std::string Name, Content;
    StoryCfg Story;
};

class StoryView : public BaseView {
public:
    Child<eng::ui::Component> line{this, "line"};
    Child<eng::ui::Node> next{this, "btn_mask"};
    Child<eng::ui::Node> skip{this, "btn_skip"};
};

// A dialogue over the city or a battle. Each touch shows the next line; who is silent stands by and listens. A new
// dialogue takes the place of the one that is told.
class StoryPresenter : public BasePersenter<StoryView> {
public:
    void OnCreated() override;
    void OnOpened(std::vector<StoryStruct> lines, eng::Answer<bool> isTold) { StartStory(std::move(lines), isTold); }
    void OnClosed() override;
    void StartStory(std::vector<StoryStruct> lines, eng::Answer<bool> isTold);

private:
    void NewStroy();
    void Speak(const StoryStruct&);
    void End();
    eng::Task<> DelayCloseView();

    std::vector<StoryStruct> lines_;
    std::size_t index_{};                  // of the next line
    std::array<std::string, 2> speakers_;  // who stands left and right
    eng::Answer<bool> isTold_;
    eng::Scope closing_;
};

}
