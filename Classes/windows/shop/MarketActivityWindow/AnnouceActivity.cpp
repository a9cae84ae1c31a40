/*
 * Shows an announcement either as words with a period and a countdown, or as an advert made of
 * pictures. SetData chooses between the two and then runs UpdateSubName, which also places the
 * countdown's label and runs again each frame.
 */
#include "engine/Button.h"
#include "windows/shop/MarketActivityWindow/Pages.h"

using namespace engine;

void MarketActivityWindow::AnnoucesActivityStruct::onLoad() {
    // Reads the link at the tap, so one binding serves whichever announcement the record holds
    // then.
    bindClick("LeaveFor", [] { DealLeaveFor(marketActivities().m_Annouce.m_nLink); });
}

void MarketActivityWindow::AnnoucesActivityStruct::UpdateSubName() {
    constexpr float kGap = 6;
    auto* countdown = find<Text>("CountDownTimes");
    countdown->setString(marketActivities().m_Annouce.GetShortCountdownText());
    // Its label stands to its left, whose words never change. It may be its child.
    engine::Widget* label = find("CDLabel");
    const float left = label->getParent() == countdown ? 0 : countdown->getBoundingBox().x;
    // Ends the label 6 before the countdown: with left at 200 and the label's right edge at 150 it
    // moves by 44, to 194. If nothing changes, the next call moves it by 0.
    label->setPositionX(label->getPositionX() + left - kGap - label->getBoundingBox().right());
}

void MarketActivityWindow::AnnoucesActivityStruct::SetData() {
    constexpr int kAdvert = 25;  // all its words are in the server's pictures
    const AnnouceActivityDataStruct& news = marketActivities().m_Annouce;
    const bool isAdvert = news.m_nActivityId == kAdvert;
    auto* background = find<ImageView>("AnnounceBg");
    auto* button = find<Button>("LeaveFor");
    // Both branches set both images, or the pictures of the announcement shown before would stay.
    if (isAdvert) {
        background->loadTexture(news.m_strImage);
        button->loadTextures(news.m_strButton, news.m_strButtonPressed, "");
    } else {
        background->loadTexture("MarketActivity_diban_huodong_06.png", TextureSource::Frame);
        button->loadTextures("MarketActivity_anniu_huodong_qianwang.png",
                             "MarketActivity_anniu_huodong_qianwang_selected.png", "", TextureSource::Frame);
    }
    setShown("LeaveFor", news.m_nLink != -1);
    for (const char* name : {"Duration", "CountDownTimes", "Duration_0", "CDLabel"})
        setShown(name, !isAdvert);
    setText("Duration", news.GetDateText());
    setFittingText("Duration_0", news.m_strDescription);
    UpdateSubName();
}
