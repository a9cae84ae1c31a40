/*
 * Shows a tip and a progress bar during loading, with a runner that moves along the bar. Otherwise
 * progress comes in by event, but on the way into the lobby each tick works it out from the
 * textures still to come. m_forLobby switches between the two and also holds back closing until
 * the lobby's bar is full.
 */
#include "windows/start/LoadingWindow.h"

#include "engine/Texture2D.h"
#include "state/LoadingPictures.h"
#include "systems/events/StartEvents.h"
#include "tables/ScreenTables.h"
#include "ui/AnimationEx.h"

static const int kRunner = 1006;
// The bar of the lobby rises no faster, so that one can see it.
static const int kStepPercent = 4;

LoadingWindow::LoadingWindow() : IWindow("LoadingWindow") {
    handle({
        {EventId::kShowLoading, Opens, [this] { open(false); }},
        {EventId::kPlayerArrived, Opens, [this] { open(true); }},
        {EventId::kCloseLoading, WhileOpen, [this] { close(); }},
        {EventId::kLoadingProgress, WhileOpen,
         [this](const Params& params) { showProgress(params.number(0), params.number(1)); }},
    });
}

void LoadingWindow::onLoad() {
    m_forLobby = false;
    std::string picture = LoadingPictures::getLoadingPic();
    if (!picture.empty()) setImage("Panel_bg", picture);
}

void LoadingWindow::open(bool forLobby) {
    std::string tip = LoadingTipsDataManager::m_pMySelf->GetRandomLoadingTips();
    if (!tip.empty()) setText("Label_tip", tip);
    // The runner is built once and kept when the window is opened again; only its place is reset
    // by showProgress().
    if (!m_runner) {
        engine::Action* sequence = nullptr;
        engine::Node* runner = CreateEffectBody(kRunner, false, &sequence);
        if (runner) find("ProgressBar_load")->addChild(runner);
        if (sequence) runner->runAction(sequence);
        m_runner = runner;
    }
    showProgress(0, 100);
    m_forLobby = forLobby;
    m_lobbyPercent = 0;
    m_lobbyPictures = 0;
}

void LoadingWindow::onTick() {
    if (m_forLobby) stepLobby();
}

void LoadingWindow::stepLobby() {
    // The test comes before the step, so 100 percent stays visible until the next tick. The flag
    // must fall before the event is pushed, because close() ignores it otherwise.
    if (m_lobbyPercent == 100) {
        m_forLobby = false;
        PushEvent(EventId::kCloseLoading);
        return;
    }
    const size_t coming = engine::TextureCache::get().coming();
    // Raised before the subtraction, which is unsigned and so can't wrap. With 50 at most and 20
    // still coming, 60 percent are there; a bar at 12 then goes to 16. If more pictures join, the
    // share drops but the bar stays.
    m_lobbyPictures = std::max(m_lobbyPictures, coming);
    const int there = coming > 0 ? int(100 * (m_lobbyPictures - coming) / m_lobbyPictures) : 100;
    m_lobbyPercent = std::max(m_lobbyPercent, std::min(m_lobbyPercent + kStepPercent, there));
    showProgress(m_lobbyPercent, 100);
}

// That of the lobby is first seen to reach its end.
void LoadingWindow::close() {
    if (!m_forLobby) Destroy();
}

void LoadingWindow::showProgress(int loaded, int total) {
    // A total of zero counts as finished, which also avoids the division.
    const float share = total > 0 ? float(loaded) / float(total) : 1;
    const int percent = int(share * 100);
    setPercent("ProgressBar_load", float(percent));
    setText("Label_load_percent", utility::to_string(percent) + "%");
    const engine::Size bar = find("ProgressBar_load")->getContentSize();
    if (m_runner) m_runner->setPosition(bar.width * share, bar.height / 2);
}
