/*
 * Turns the events of the update into what the window shows; the constructor holds the whole table
 * from event to reaction. The buttons go the other way and call UpdateSystem to start the update,
 * to check again or to fetch a new application. Three parts take turns: the offer, the progress
 * bar and the panel for failures, and each step hides the part that it leaves.
 */
#include "windows/start/UpdateExWindow.h"

#include "engine/Text.h"
#include "state/Texts.h"
#include "systems/AppServices.h"
#include "systems/UpdateSystem.h"
#include "systems/events/StartEvents.h"

namespace {

enum Text {
    kOtherApplication = 484,
    kVersion = 485,    // its number
    kMegabytes = 486,  // how many
    kDownloading = 487,
    kComparing = 490,
    kChecking = 491,
    kNoRoom = 610,
    kDamaged = 611,
};

}  // namespace

UpdateExWindow::UpdateExWindow() : IWindow("UpdateExWindow") {
    // Makes a handler for one text. The inner function copies the number, since the parameter is
    // gone by the time the event comes.
    auto say = [this](int text) { return [=] { setText("lbl_progress", langText(text)); }; };
    auto fallSilent = [this] { setText("lbl_progress", ""); };
    // The event's flag tells a lack of room from other failures; for those the reason stays empty
    // and showFailure puts in the layout's words.
    auto fail = [=](const Params& params) {
        fallSilent();
        showFailure(params.flag(0) ? langText(kNoRoom) : "");
    };
    handle({
        {EventId::kShowUpdate, Opens},
        {EventId::kCloseUpdate, WhileOpen, [this] { Destroy(); }},
        {EventId::kInstalledVersion, WhileOpen,
         [this](const Params& params) { setText("lbl_version", params.text(0)); }},
        {EventId::kUpdateChecking, WhileOpen, say(kChecking)},
        {EventId::kVersionsReceived, WhileOpen, say(kComparing)},
        {EventId::kUpdateOffered, WhileOpen,
         [this](const Params& params) { offer(params.text(0), float(params.id(1))); }},
        {EventId::kUpdateProgress, WhileOpen,
         [this](const Params& params) { showProgress(params.id(0), params.id(1, -1)); }},
        {EventId::kUpdateDownloaded, WhileOpen, fallSilent},
        {EventId::kUpdateUnpacking, WhileOpen, fallSilent},
        {EventId::kUpdateFinished, WhileOpen, fallSilent},
        {EventId::kUpdateDownloadFailed, WhileOpen, fail},
        {EventId::kUpdateDamaged, WhileOpen,
         [=] {
             fallSilent();
             showFailure(langText(kDamaged));
         }},
        {EventId::kUpdateUnpackFailed, WhileOpen, fail},
        {EventId::kAppUpdateNeeded, WhileOpen,
         [this] {
             // Checking again would not help here, so the buttons for that and for leaving give
             // way to the one that opens the new application.
             showFailure(langText(kOtherApplication));
             setShown("Button_26", false);
             setShown("Button_26_0", false);
             setShown("Button_26_1", true);
         }},
    });
}

void UpdateExWindow::onLoad() {
    for (const char* hidden : {"img_bar_bkg", "content", "pan_retry", "Button_26_1"})
        setShown(hidden, false);
    showPercent(0);
    setText("lbl_capacity", "0mb/0mb");
    // Kept before showFailure can overwrite the label. If the layout lacks it, m_tryAgain stays
    // empty.
    if (const auto* words = findIfThere<engine::TextHolder>("lbl_retry")) m_tryAgain = words->getString();

    bindClick("Button_22", [this] {
        // The bar takes the place of the offer before the update starts, so that its first
        // progress already has somewhere to appear.
        setShown("content", false);
        setShown("img_bar_bkg", true);
        UpdateSystem::m_pMySelf->StartUpdate();
    });
    bindClick("Button_26", [this] {
        setShown("pan_retry", false);
        UpdateSystem::m_pMySelf->CheckAgain();
    });
    bindClick("Button_26_1", [this] { openNewApplication(); });
    for (const char* leave : {"Button_22_0", "Button_26_0"})
        bindClick(leave, [] { AppServices::get().onAppExit(); });
}

void UpdateExWindow::offer(const std::string& version, float bytes) {
    setShown("content", true);
    for (const char* line : {"tittle", "lbl_tip_0"})
        setText(line, langText(kVersion, version));
    // Shows at least 0.1, so that a small update does not read as nothing: 50,000 bytes would be
    // 0.05, while 5,242,880 bytes give 5.
    setText("lbl_content", langText(kMegabytes, std::max(bytes / 1024 / 1024, 0.1f)));
}

// Without the second number the first one is the percentage.
void UpdateExWindow::showProgress(int64_t total, int64_t done) {
    if (done >= 0) setText("lbl_progress", langText(kDownloading));
    // 25 of 200 gives 12.5, and a lone 40 gives 40. A total of 0 is taken as 1, which avoids a
    // division by zero.
    showPercent(done < 0 ? float(total) : float(double(done) / double(std::max<int64_t>(total, 1)) * 100));
    setText("lbl_capacity", "");
}

// Expects 0 to 100. Zero is written as "0%", other values with two decimals, as "12.50%"; at 100
// both the number and the bar's head disappear. On a bar 400 wide the head stands at -200 for 0,
// at 0 for 50 and at 100 for 75.
void UpdateExWindow::showPercent(float percent) {
    setPercent("bar_progress", percent);
    setText("lbl_progressPercent", formatText(percent > 0 ? "%.2f%%" : "%.0f%%", percent));
    setShown("lbl_progressPercent", percent < 100);
    setShown("pan_bar_head", percent < 100);
    // The bar's middle is where the head's holder has its origin.
    find("pan_bar_head")->setPosition((percent - 50) * find("bar_progress")->getContentSize().width / 100, 0);
}

// Without a reason the layout's own words stand there.
void UpdateExWindow::showFailure(const std::string& reason) {
    setText("lbl_retry", reason.empty() ? m_tryAgain : reason);
    setShown("img_bar_bkg", false);
    setShown("pan_retry", true);
}

void UpdateExWindow::openNewApplication() {
    // Once the download has been handed over, the game closes. Otherwise the window stays and
    // shows the address in place of the reason.
    if (UpdateSystem::m_pMySelf->StartForceDown()) {
        AppServices::get().onAppExit();
        return;
    }
    // Then he has to go there by himself.
    setText("lbl_retry", UpdateSystem::m_pMySelf->GetAppUpdateURL());
    // Hidden when kAppUpdateNeeded came; now it is the way out.
    setShown("Button_26_0", true);
}
