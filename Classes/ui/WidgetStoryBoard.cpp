#include "ui/WidgetStoryBoard.h"

#include "base/StringHelpers.h"
#include "engine/Director.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/SoundSystem.h"
#include "tables/ParseString.h"
#include "tables/ScreenTables.h"
#include "tables/SysLangTable.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/UISystem.h"

using namespace engine;

namespace {

constexpr int kOrder = 3000;  // over windows and the black bars
constexpr int kMarkerEffect = 1035;
constexpr float kFromEdge = 200;  // speaker and marker
constexpr float kTextSize = 24, kTextHeight = 130;
const std::string kPictures = "ql_resource/image/story/";

// The two leads. A row about one of them has a picture and a voice for each, separated by ";".
constexpr int kFirstLead = 1, kSecondLead = 2;
constexpr int kNameOfFirst = 369, kNameOfSecond = 370;

std::vector<std::string> split(const std::string& text) {
    std::vector<std::string> parts;
    utilityFun::ParseString(text, ";", parts);
    return parts;
}

std::string pictureOf(int lead, const std::string& column) {
    std::vector<std::string> parts = split(column);
    size_t index = lead == kFirstLead ? 0 : 1;
    return index < parts.size() ? parts[index] : "";
}

int voiceOf(int lead, const std::string& column) {
    std::vector<std::string> parts = split(column);
    if (parts.empty()) return -1;
    return parts.size() == 2 ? utility::to_int(parts[lead == kFirstLead ? 0 : 1]) : 0;
}

}  // namespace

Weak<WidgetStoryBoard> WidgetStoryBoard::ms_pInstance;

WidgetStoryBoard* WidgetStoryBoard::getInstance() {
    if (!ms_pInstance) ms_pInstance = make<WidgetStoryBoard>();
    return ms_pInstance;
}

bool WidgetStoryBoard::init() {
    Size screen = Director::get().getVisibleSize();
    if (!ColorLayer::init({0, 0, 0, 120}, screen.width, screen.height)) return false;
    m_board = Sprite::create();
    m_board->setAnchorPoint({0.5f, 0});
    m_board->setPosition(screen.width / 2, 0);
    addChild(m_board);

    m_speaker = Sprite::create();
    m_speaker->setAnchorPoint({0.5f, 0});
    m_board->addChild(m_speaker);
    m_namePlate = Sprite::create();
    m_namePlate->setTexture(kPictures + "mingzi.png");
    m_speaker->addChild(m_namePlate);

    Size plate = m_namePlate->getContentSize();
    m_name = Text::create("", "", 30);
    m_name->setName("speaker");
    m_name->setColor({36, 224, 244});
    m_name->setHorizontalAlignment(HAlign::Center);
    m_name->setVerticalAlignment(VAlign::Center);
    m_name->setTextArea({plate.width - 36, plate.height});
    m_name->setPosition(m_namePlate->getMiddle());
    m_namePlate->addChild(m_name);

    m_text = CustomRichText::create(600, 200);
    m_text->setName("words");
    m_text->setAnchorPoint({0, 1});
    m_text->setPosition(275, 140);
    m_text->setColor({20, 208, 254});
    m_board->addChild(m_text);

    auto* touch = TouchListener::create();
    touch->began = [](const Touch&) { return true; };
    touch->ended = touch->cancelled = [this](const Touch&) { Next(); };
    addTouchListener(touch);
    return true;
}

WidgetStoryBoard::StoryData WidgetStoryBoard::prepare(const DialogueData& row) {
    StoryData line;
    line.side = row.m_nStyle;
    line.text = row.m_strText;
    const LocalPlayerDataManager& player = localPlayer();
    int lead = player.GetPlayerType();
    if (row.m_strSpeaker == "aaa") {
        line.name = player.GetPlayerName();
    } else if (row.m_strSpeaker == "bbb") {
        lead = lead == kFirstLead ? kSecondLead : kFirstLead;
        line.name =
            SysLangDataManager::m_pMySelf->GetSysLangById(lead == kFirstLead ? kNameOfFirst : kNameOfSecond);
    } else {
        line.name = row.m_strSpeaker;
        line.picture = row.m_strPicture;
        line.voice = row.m_strVoice.empty() ? -1 : utility::to_int(row.m_strVoice);
        return line;
    }
    line.picture = pictureOf(lead, row.m_strPicture);
    line.voice = voiceOf(lead, row.m_strVoice);
    return line;
}

void WidgetStoryBoard::DoDialogue(int dialogueId, std::function<void(bool)> onStart,
                                  std::function<void(bool)> onEnd) {
    bool starts = !m_running && dialogueId >= 1;
    if (starts) m_running = true;
    if (onStart) onStart(starts);
    if (!starts) {
        if (onEnd) onEnd(false);
        return;
    }
    const TDataManager<DialogueData>& table = *TDataManager<DialogueData>::m_pMySelf;
    for (unsigned i = 0; i < table.GetDataNumber(); ++i) {
        const DialogueData& row = *table.GetDataByPos(i);
        if (row.m_nDialogueId == dialogueId) m_lines.push_back(prepare(row));
    }
    m_onEnd = std::move(onEnd);
    Show();
    Next();
}

void WidgetStoryBoard::Show() {
    UISystem::m_pMySelf->GetUILayer()->addChild(this, kOrder);
    m_marker = CreateEffectNode(kMarkerEffect, 0, this);
}

void WidgetStoryBoard::Next() {
    if (m_next >= m_lines.size())
        Hide();
    else
        say(m_lines[m_next++]);
}

void WidgetStoryBoard::say(const StoryData& line) {
    if (line.side == 1 || line.side == 2)
        m_board->setTexture(kPictures + "diban_" + std::to_string(line.side) + ".png");
    showFitting(m_name, line.name);
    if (m_speaker->setTexture(line.picture))
        m_namePlate->setPosition(m_speaker->getContentSize().width / 2, 0);

    float right = getContentSize().width - kFromEdge;
    bool isRight = line.side == 2;
    m_speaker->setPosition(isRight ? right : kFromEdge, 180);
    m_speaker->setFlipX(isRight);
    if (m_marker) m_marker->setPosition(isRight ? kFromEdge : right, 160);

    showFitting(m_text, line.text, kTextSize, kTextHeight);
    SoundSystem::m_pMySelf->PlayStoryEffect(line.voice);
}

void WidgetStoryBoard::Hide() {
    std::function<void(bool)> onEnd = std::move(m_onEnd);
    ForceHide();
    if (onEnd) onEnd(true);
}

void WidgetStoryBoard::ForceHide() {
    m_onEnd = nullptr;
    m_running = false;
    ms_pInstance = nullptr;  // the next dialogue has a board of its own
    removeFromParent();
}
