/*
 * Shows frame rate, traffic and network delay as a line of text while an event has switched it on.
 * onSwitch creates the text and takes the first readings; each onNews then measures against the
 * readings left by the one before. The handlers are static, so the text and the readings are
 * static too.
 */
#include "ui/StatisticsLine.h"

#include <fmt/format.h>

#include "engine/Clock.h"
#include "engine/Director.h"
#include "systems/DebugerSystem.h"
#include "systems/events/CommonEvents.h"

using namespace engine;

Weak<Text> StatisticsLine::ms_pText;
uint64_t StatisticsLine::ms_pictures = 0;
int64_t StatisticsLine::ms_time = 0;

StatisticsLine::StatisticsLine() {
    EventSystem::m_pMySelf->RegisterEventHandler(EventId::kShowFrameRate, onSwitch);
    EventSystem::m_pMySelf->RegisterEventHandler(EventId::kNetworkStatistics, onNews);
}

StatisticsLine::~StatisticsLine() {
    if (ms_pText) ms_pText->removeFromParent();
    // Without an event system there is nothing left to unregister from.
    if (!EventSystem::m_pMySelf) return;
    EventSystem::m_pMySelf->UnRegisterEventHandler(EventId::kShowFrameRate, onSwitch);
    EventSystem::m_pMySelf->UnRegisterEventHandler(EventId::kNetworkStatistics, onNews);
}

void StatisticsLine::onSwitch(int, const std::string&, EventParams& params) {
    constexpr int kAboveAll = 9999;
    // The old text goes in either case: switching on twice leaves one line, and any value but "1"
    // leaves none.
    if (ms_pText) ms_pText->removeFromParent();
    Node* scene = Director::get().getScene();
    if (params.empty() || params[0] != "1" || !scene) return;
    Text* text = Text::create("", "", 18);
    text->setName("statistics");
    text->setAnchorPoint({0, 0});
    text->setPosition(8, 4);
    scene->addChild(text, kAboveAll);
    ms_pText = text;
    ms_pictures = Director::get().getPictureNumber();
    ms_time = Clock::microseconds();
}

void StatisticsLine::onNews(int, const std::string&, EventParams&) {
    NetDebuger* net = DebugerSystem::m_pMySelf ? DebugerSystem::m_pMySelf->GetNetDebuger() : nullptr;
    if (!ms_pText || !net) return;
    const uint64_t pictures = Director::get().getPictureNumber();
    const int64_t time = Clock::microseconds();
    // exchange stores the new reading and hands back the old one. At least one microsecond is
    // counted, so the division below never meets zero. 120 pictures in 2000000 microseconds make
    // 60 fps.
    const double seconds = double(std::max<int64_t>(time - std::exchange(ms_time, time), 1)) / 1e6;
    const double rate = double(pictures - std::exchange(ms_pictures, pictures)) / seconds;
    ms_pText->setString(fmt::format("{:.0f} fps   sent {:.1f} KB   received {:.1f} KB   {:.0f} ms", rate,
                                    double(net->GetSendBytes()) / 1024, double(net->GetRecvBytes()) / 1024,
                                    net->GetNetDelayTime() * 1000));
}
