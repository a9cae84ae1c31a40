#include "windows/social/NoticeTicker.h"

#include "engine/Actions.h"
#include "records/Notices.pb.h"
#include "state/AnnouncementManager.h"
#include "systems/SettingKeys.h"
#include "ui/CustomRichText.h"

using namespace engine;

NoticeTicker::NoticeTicker(const std::string& name, const Queue& queue) : IWindow(name), m_queue(queue) {
    comeAnytime();
    handle({
        {queue.playEvent, Opens, [this] { play(); }},
        {queue.arrivedEvent, Loads, [this] { update(); }},
        {queue.closeEvent, WhileOpen, [this] { Destroy(); }},
    });
}

// The demo fight before the first login tells a story: its notices wait.
void NoticeTicker::update() {
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kDemoFightRunning)) return Destroy();
    if (!IsVisible()) return PushEvent(m_queue.playEvent);
    if ((announcements().*m_queue.first)()) play();
}

void NoticeTicker::play() {
    if (m_isPlaying) return;
    if (!(announcements().*m_queue.first)()) return PushEvent(m_queue.closeEvent);
    m_isPlaying = true;
    PlayAnnouncement();
}

void NoticeTicker::PlayAnnouncement() {
    constexpr float kGap = 140, kSpeed = 64, kWayOut = 640;  // points, and points in a second
    const PB_Notice* notice = (announcements().*m_queue.first)();
    if (!notice) {
        m_isPlaying = false;
        return;
    }
    auto* text = CustomRichText::create();
    text->setAnchorPoint({0, 0.5f});
    text->setString(notice->content());
    find("announcement/info")->addChild(text);
    ++m_running;
    (announcements().*m_queue.pop)();

    const float width = text->getWidestLine() + kGap;
    text->runAction(sequence({moveBy(width / kSpeed, {-width, 0}), call([this] { PlayAnnouncement(); }),
                              moveBy(kWayOut / kSpeed, {-kWayOut, 0}), removeSelf(),
                              call([this] { PlayAnnouncementFinish(); })}));
}

// The last one closes the ticker: a short notice may have run dry while the one before it is still on its
// way.
void NoticeTicker::PlayAnnouncementFinish() {
    if (--m_running == 0) PushEvent(m_queue.closeEvent);
}
