/*
 * Shows two pages, one with the player's data and one with switches, and opens on either depending
 * on the event. The player page is filled from the local player's data when it is selected and
 * again on change events, and its energy countdown is redrawn on each tick. The switches write
 * straight to the sound system or to PlayerSettings and then redraw their buttons from the new
 * state. Buttons whose work lies elsewhere send a request, push an event or call the platform.
 */
#include "windows/lobby/SystemConfigWindow.h"

#include <algorithm>

#include "logic/hud/PlayerSettings.h"
#include "messages/Session.pb.h"
#include "platform/Platform.h"
#include "state/HeroDataManager.h"
#include "state/JourneySceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/SoundSystem.h"
#include "systems/VariableSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/RoleTable.h"
#include "ui/Times.h"
#include "ui/WidgetTip.h"

namespace {

enum Page { kPlayerPage, kSystemPage };
enum TextId { kNotYet = 311, kEnergyFull = 360, kAutomaticLocked = 361 };
// Functions that the server can switch off.
enum Function { kRename = 1, kGiftCode = 2, kNotices = 4, kCustomerService = 5 };

constexpr int kStageForAutomatic = 3;

std::string outOf(int64_t amount, int64_t most) {
    return std::to_string(amount) + "/" + std::to_string(most);
}

// Looks up the picture by player type and the main hero's awake level. Without a main hero the
// level counts as 0, and without a matching row the result is empty, on which showPlayer() leaves
// the image as it is.
std::string portrait() {
    const HeroData* lead = heroes().GetMainHero();
    int awakeLevel = lead ? int(lead->GetProperty(HeroProperty::AwakeLevel)) : 0;
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), awakeLevel);
    return role ? role->m_strHead : "";
}

}  // namespace

SystemConfigWindow::SystemConfigWindow() : IWindow("SystemConfigWindow") {
    handle({
        {EventId::kShowPlayerSettings, Opens, [this] { m_pages.select(kPlayerPage); }},
        {EventId::kShowSettings, Opens, [this] { m_pages.select(kSystemPage); }},
        {EventId::kPlayerChanged, WhileOpen,
         [this] {
             // The other page needs no refresh here, since selecting the player page fills it
             // anew.
             if (m_pages.selected() == kPlayerPage) showPlayer();
         }},
        {EventId::kVipLevelChanged, WhileOpen,
         [this] { setText("BitmapLabel_VipLv", localPlayer().GetPlayerVIP()); }},
        {EventId::kPlayerRenamed, WhileOpen,
         [this] { setFittingText("Label_PlayerName", localPlayer().GetPlayerName()); }},
        {EventId::kCloseSettings, WhileOpen, [this] { Destroy(); }},
    });
}

void SystemConfigWindow::onLoad() {
    m_pages = Tabs(*this, {"Button_FightingConfig", "Button_System_Config"},
                   {"Image_PlayerConfig", "Image_SystemConfig"});
    m_pages.onSelect([this](int page) {
        if (page == kPlayerPage) showPlayer();
    });
    bindClick("Button_NotifyConfig", [] { WidgetTip::ShowTip(kNotYet); });
    bindClick("Button_Back", [] { PushEvent(EventId::kCloseSettings); });

    bindClick("Button_ChangeNickName", [] { send(CS21033()); });
    bindClick("Button_GiftExchange", [] { PushEvent(EventId::kShowGiftCode); });
    bindClick("Button_Notescontact", [] { Platform::get().showSDKCustomerService(); });
    bindClick("Button_Logout", [] { Platform::get().logout(); });
    // A limit of 0 hides the button; other values leave it shown. This is read once, on loading,
    // so a later change does not reach an open window.
    for (auto [button, function] :
         {std::pair("Button_ChangeNickName", kRename), std::pair("Button_GiftExchange", kGiftCode),
          std::pair("Button_Notescontact", kCustomerService), std::pair("Button_NotifyConfig", kNotices)})
        setShown(button, localPlayer().GetFuncLimit(function) != 0);

    auto muteMusic = [this](bool mute) {
        SoundSystem::m_pMySelf->MuteBackgroundMusic(mute);
        showSounds();
    };
    auto muteEffects = [this](bool mute) {
        SoundSystem::m_pMySelf->MuteEffectSound(mute);
        showSounds();
    };
    bindClick("Button_music_open", [muteMusic] { muteMusic(false); });
    bindClick("Button_music_close", [muteMusic] { muteMusic(true); });
    bindClick("Button_effect_open", [muteEffects] { muteEffects(false); });
    bindClick("Button_effect_close", [muteEffects] { muteEffects(true); });
    // These two stay shown for good. showSounds() switches just the closing buttons above them,
    // and hiding one uncovers the opening button beneath.
    for (const char* on : {"Button_music_open", "Button_effect_open"})
        setShown(on, true);
    showSounds();

    bindClick("Button_Manual", [this] { chooseBattleLayout(PlayerSettings::kManual); });
    bindClick("Button_Auto", [this] {
        // Leaves before anything is stored, so the layout chosen earlier stays in force until the
        // stage has been passed.
        if (!journey().isJourneyHasPass(kStageForAutomatic)) return WidgetTip::ShowTip(kAutomaticLocked);
        chooseBattleLayout(PlayerSettings::kAutomatic);
    });
    showBattleLayout(PlayerSettings().layout());
}

void SystemConfigWindow::onTick() {
    // The countdown stands on the player page, so the other page spares the work.
    if (m_pages.selected() == kPlayerPage) showEnergyTime();
}

// The player

void SystemConfigWindow::showPlayer() {
    setFittingText("Label_PlayerName", localPlayer().GetPlayerName());
    setText("Label_PlayerId", "ID " + std::to_string(localPlayer().GetPlayerAccountId()));
    setText("Label_PlayerLv", "Lv." + std::to_string(localPlayer().GetPlayerLevel()));
    setFittingText("Label_PlayerEnergy",
                   outOf(localPlayer().GetPlayerEnergy(), localPlayer().GetPlayerMaxEnergy()));
    setText("Label_PlayerExp", outOf(localPlayer().GetPlayerExp(), localPlayer().GetPlayerMaxExp()));
    setText("BitmapLabel_VipLv", localPlayer().GetPlayerVIP());
    setText("Label_PlayerPower", localPlayer().GetPlayerCombatPower());
    // A player without an army keeps the text that the label already has.
    if (!localPlayer().getArmyName().empty()) setFittingText("Label_ArmyName", localPlayer().getArmyName());
    // At least 1, so that a maximum of 0 does not lead to a division by zero. With 50 of 200
    // points the bar stands at 25 percent.
    const int64_t nextLevel = std::max<int64_t>(localPlayer().GetPlayerMaxExp(), 1);
    setPercent("ProgressBar_PlayerExp",
               float(double(localPlayer().GetPlayerExp()) * 100 / double(nextLevel)));
    if (std::string picture = portrait(); !picture.empty()) setImage("Image_PlayerIcon", picture);
    showEnergyTime();
}

// The time until all energy is back. Nothing runs when there is enough, such as after a meal.
void SystemConfigWindow::showEnergyTime() {
    const int64_t untilNext = localPlayer().GetPlayerEnergyLeftRefreshTime();
    const int64_t missing = localPlayer().GetPlayerMaxEnergy() - localPlayer().GetPlayerEnergy();
    // Must come before the sum below, which counts on at least one missing point: with none
    // missing, (missing - 1) would take time away.
    if (untilNext < 0 || missing <= 0) return setText("Label_EnergyRecoverTime", langText(kEnergyFull));
    // The next point has its own remaining time and the others take a full interval each. With 4
    // missing, 90000 ms until the next and 300000 ms per point, that is 90000 + 3 * 300000 =
    // 990000 ms, shown as 00:16:30.
    const int64_t milliseconds = untilNext + (missing - 1) * localPlayer().GetPlayerEnergyPerNeedTime();
    setText("Label_EnergyRecoverTime", utility::time::to_format_time(int(milliseconds / 1000), "hh:mm:ss"));
}

// The switches

// The button that turns a sound off lies over the one that turns it on.
void SystemConfigWindow::showSounds() {
    setShown("Button_music_close", !SoundSystem::m_pMySelf->IsBackgroundMusicMute());
    setShown("Button_effect_close", !SoundSystem::m_pMySelf->IsEffectSoundMute());
}

void SystemConfigWindow::showBattleLayout(int layout) {
    // The button of the layout in force is disabled, so just the other one can be pressed.
    setEnabled("Button_Manual", layout != PlayerSettings::kManual);
    setEnabled("Button_Auto", layout != PlayerSettings::kAutomatic);
}

// Stores the choice first and then moves the disabled state to the button just pressed.
void SystemConfigWindow::chooseBattleLayout(int layout) {
    PlayerSettings().setLayout(layout);
    showBattleLayout(layout);
}
