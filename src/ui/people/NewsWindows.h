#pragma once

#include "framework/Window.h"
#include "meta/common/Records.h"

namespace ZavUroz {

class NewsView : public BaseView {
public:
    Child<eng::ui::Component> panel{this, "ActMain"};
    Child<eng::ui::Component> text{this, "ActMain/sheet/com_text"};
    Child<eng::ui::List> rewards{this, "ActMain/gift/list_reward"};
    Child<eng::ui::Button> receive{this, "ActMain/btn_receive"};
};

// A long text, and a gift for whoever has read it to its end, once in each version of the game.
class NewsPresenter : public BasePersenter<NewsView> {
public:
    void OnOpened();
    void OnClosed() override;

protected:
    struct News;
    explicit NewsPresenter(const News& news) : news_(news) {}

private:
    enum State { NeedsReading, CanReceive, Received };
    State GiftState() const;
    std::vector<IdAndCount> Gift() const;
    eng::Task<> Read();
    void RefreshView();
    void Receive();

    const News& news_;
    bool isRead_{};
};

// What has changed, for players who have been here before. It opens by itself once a day while there are news.
class AnnouncementPresenter : public NewsPresenter {
public:
    AnnouncementPresenter();
};

// What this version has brought.
class VersionPreviewPresenter : public NewsPresenter {
public:
    VersionPreviewPresenter();
};

}
