/*
 * Runs one guide at a time and draws its current step over the game. Guide_Start chooses the first
 * step and opens the window by an event, Guide_Next moves m_step on and asks for a redraw, and
 * finishing or skipping marks the guide as passed and may start another. onTick keeps the hole,
 * the pointer and the skip button at the highlight and types the dialogue, while the touch
 * listener decides whether a tap reaches the game, completes the text or leads on. m_step points
 * into GuideSystem's table and is null while no guide runs.
 */
#include "ui/GuideWindow.h"

#include "engine/Button.h"
#include "engine/Config.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "engine/Notifications.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "engine/Utf8.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/DeviceGrade.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/StartEvents.h"
#include "ui/AnimationEx.h"
#include "ui/FitText.h"
#include "ui/GuideMask.h"
#include "ui/GuideSystem.h"
#include "ui/UISystem.h"

using namespace engine;

namespace {

enum Effects { kHint = 1132, kGirl = 1158 };
constexpr char kGirlPicture[] = "ql_resource/image/xinshouyindaomeizi.png";
const Vec2 kGirlPlace(-10, 140);
constexpr char kSkipPicture[] = "resource/image/ui/guide/tiaoguo_up.png";
constexpr char kSkipPressed[] = "resource/image/ui/guide/tiaoguo_down.png";

const Color3B kWords(20, 208, 254);
constexpr float kDialogueSize = 24, kNameSize = 30;
constexpr float kDialogueHeight = 400;

constexpr int kSkipTicks = 240;  // until a guide can be skipped
constexpr int kFreshTicks = 2;   // of a step: the tap that led to it is still under way
constexpr float kSkipDistance = 140, kGap = 10;

enum Order { kPictures, kWordsOrder, kButtons };

GuideSystem& guides() {
    return *GuideSystem::m_pMySelf;
}

// The first that a player could see, but for views that it has been scrolled out of.
Node* findShown(Node* from, const std::string& name) {
    // A hidden node takes everything below it out of the search. The search goes depth first, and
    // a node comes before its children.
    if (!from->isVisible()) return nullptr;
    if (from->getName() == name) return from;
    for (const Ref<Node>& child : from->getChildren())
        if (Node* found = findShown(child, name)) return found;
    return nullptr;
}

// Each name is looked for below the node that the one before it led to: {"Panel", "Button"} gives
// the first shown Button inside the first shown Panel. A second Panel isn't tried.
Node* findShown(Node* from, const std::vector<std::string>& names) {
    for (const std::string& name : names)
        if (from) from = findShown(from, name);
    return from;
}

Rect boxOnScreen(const Node* node) {
    Size size = node->getContentSize();
    float left = 0, right = 0, bottom = 0, top = 0;
    // Bit 0 of i chooses right or left, bit 1 top or bottom. All four corners are needed because a
    // turned or mirrored node has its origin elsewhere: 100 by 50, turned by 90 degrees, gives a
    // box of 50 by 100.
    for (int i = 0; i < 4; ++i) {
        Vec2 corner = node->toWorld({i % 2 ? size.width : 0, i / 2 ? size.height : 0});
        left = i ? std::min(left, corner.x) : corner.x;
        right = i ? std::max(right, corner.x) : corner.x;
        bottom = i ? std::min(bottom, corner.y) : corner.y;
        top = i ? std::max(top, corner.y) : corner.y;
    }
    return {left, bottom, right - left, top - bottom};
}

Vec2 at(GuideStep::Place place) {
    return {float(place.x), float(place.y)};
}

}  // namespace

GuideWindow::GuideWindow() : IWindow("GuideWindow") {
    handle({
        {EventId::kShowGuide, Opens, [this] { OnShowWindowEventHandler(); }},
        {EventId::kUpdateGuide, WhileOpen, [this] { OnUpdateWindowEventHandler(); }},
        {EventId::kCloseGuide, WhileOpen, [this] { Destroy(); }},
        {EventId::kJumpOverGuide, WhileOpen, [this] { On_GuideWindow_JumpOver_Event_Handler(); }},
    });
}

void GuideWindow::onLoad() {
    Widget* root = GetRootNode();
    m_mask = GuideMask::create();
    m_pictures = Node::create();
    m_pointer = Node::create();
    m_dialogue = Text::create("", "", kDialogueSize);
    m_dialogue->setTextColor(kWords);
    m_dialogue->setAnchorPoint({0, 1});
    m_dialogue->setHorizontalAlignment(HAlign::Left);
    m_dialogue->setVerticalAlignment(VAlign::Top);
    m_dialogue->setName("guide/dialogue");
    m_skip = Button::create(kSkipPicture, kSkipPressed);
    m_skip->setName("guide/skip");
    m_skip->setTouchEnabled(true);
    m_skip->setVisible(false);
    ::bindClick(m_skip, [this] { OnSkipButtonClick(); });
    root->addChild(m_mask);
    root->addChild(m_pictures, kPictures);
    root->addChild(m_dialogue, kWordsOrder);
    root->addChild(m_pointer, kWordsOrder);
    root->addChild(m_skip, kButtons);

    auto* listener = TouchListener::create();
    listener->swallow = true;
    listener->began = [this](const Touch& touch) { return touchBegan(touch); };
    listener->ended = [this](const Touch& touch) { touchEnd(touch); };
    root->addTouchListener(listener);
}

void GuideWindow::onClose() {
    // Has to end with the nodes, since typing writes to m_dialogue in a tick.
    m_isTyping = false;
    m_mask = nullptr;
    m_pictures = m_pointer = nullptr;
    m_picture = nullptr;
    m_dialogue = nullptr;
    m_skip = nullptr;
}

// The guide

const Guide* GuideWindow::guide() const {
    // Null when none runs: the type is -1 then, and the table counts from 1.
    return guides().GetGuideData(m_nGuideType);
}

bool GuideWindow::Guide_Start(int type) {
    if (Guide_IsGuiding()) {
        log("Guide_Start()\tGuide_IsGuiding(%d) can't Guide(%d)", m_nGuideType, type);
        return false;
    }
    if (!Config::get().getBool(ConfigKey::kAllowGuide)) {
        log("Guide_Start()\tbAllowGuide = false");
        return false;
    }
    const Guide* wanted = guides().GetGuideData(type);
    if (!wanted) {  // a battle may ask for it in every frame
        // insert() reports true only for a type that is new to the set, so each missing guide is
        // logged once.
        if (m_missingGuides.insert(type).second) log("Guide_Start()\tnil==g_GuideDataTable[%d]", type);
        return false;
    }
    // Must come before steps[0] is taken below.
    if (wanted->steps.empty()) {
        log("Guide_Start()\tg_GuideDataTable[%d] has no steps", type);
        return false;
    }
    auto isPassed = [](int other) { return guides().IsThisGuidePassed(other); };
    const std::vector<int>&before = wanted->mustBePassed, &against = wanted->mustNotBePassed;
    // A guide that was passed doesn't start again. Empty lists set no condition: all_of is true
    // for them and any_of false.
    if (isPassed(type) || !std::all_of(before.begin(), before.end(), isPassed) ||
        std::any_of(against.begin(), against.end(), isPassed))
        return false;

    // The step has to be set before the event goes out, because showing the window leads to
    // OnUpdateWindowEventHandler, which reads m_step.
    m_nGuideType = type;
    m_nGuideStep = 0;
    m_step = &wanted->steps[0];
    log("Guide_Start        %d ", type);
    m_stepTicks = m_skipTicks = 0;
    PushEvent(EventId::kShowGuide);
    // The window has to be loaded by the time PushEvent returns, or the start counts as failed.
    if (IsLoad()) return true;
    Guide_Stop();  // without its layout nobody could end it
    return false;
}

void GuideWindow::Guide_Next(const char* who) {
    const Guide* running = guide();
    if (!running) {
        log("Guide_Next()_Return  g_GuideDataTable[%d]", m_nGuideType);
        return;
    }
    // Cuts "Classes/ui/GuideWindow.cpp" down to "GuideWindow.cpp". Without a slash rfind() gives
    // npos, and npos + 1 is 0, so the whole text stays.
    const std::string path = who, name = path.substr(path.rfind('/') + 1);
    const bool isNews = answersPoll();  // he has done nothing
    log("Guide_Next()  %s %s", name.c_str(),
        isNews ? "handles the answer to a poll: the step stays" : "moves on");
    if (isNews) return;
    // The wait for the skip button begins again with each step.
    m_skipTicks = 0;
    // Steps count from 0: of three steps, the one with index 2 is the last, and 2 + 1 >= 3
    // finishes the guide.
    if (size_t(m_nGuideStep) + 1 >= running->steps.size()) {
        log("Guide_Next()   Next m_nGuideType=%d    m_nGuideStep=%d", m_nGuideType, m_nGuideStep);
        Guide_Finish();
        return;
    }
    ++m_nGuideStep;
    log("Guide_Next()  g_GuideDataTable[%d]", m_nGuideType);
    m_stepTicks = 0;
    m_step = &running->steps[size_t(m_nGuideStep)];
    PushEvent(EventId::kUpdateGuide);
}

void GuideWindow::Guide_Finish() {
    if (!guide()) return;
    // Copied, because Guide_Stop() sets the member to -1.
    int type = m_nGuideType;
    // Comes before the next guide is started, which may demand that this one is passed. Stopping
    // comes before it too, as Guide_Start() refuses while a guide runs.
    guides().SetThisGuidePassed(type);
    log("Guide_Finish()            %d", type);
    Guide_Stop();
    Guide_OnGuideFinish(type);
}

void GuideWindow::Guide_OnGuideFinish(int type) {
    int next = guides().GetGuideData(type)->next;
    // All the conditions of Guide_Start() apply again, so a chain ends at a guide that was passed
    // already.
    if (next != -1) Guide_Start(next);
}

// Ends the guide without marking it as passed, so it can be started again later.
void GuideWindow::Guide_Stop() {
    m_nGuideType = m_nGuideStep = -1;
    m_step = nullptr;
    PushEvent(EventId::kCloseGuide);
}

void GuideWindow::On_GuideWindow_JumpOver_Event_Handler() {
    const Guide* running = guide();
    if (!running) return;
    int type = m_nGuideType;
    Guide_Stop();
    guides().SetThisGuidePassed(type);
    // `running` outlives Guide_Stop(), as it points into GuideSystem's table and not into the
    // window.
    if (running->nextAfterSkip != -1) Guide_Start(running->nextAfterSkip);
}

void GuideWindow::OnSkipButtonClick() {
    m_isTyping = false;
    m_skipTicks = 0;
    const Guide* running = guide();
    if (!running) return;
    On_GuideWindow_JumpOver_Event_Handler();
    // Only the button passes these too, not the event alone. The guide that follows a skip has
    // already been started by now, so its conditions were checked without them. Those passed
    // before are left out, since most would be stored and sent once more.
    for (int type : running->passedBySkip)
        if (!guides().IsThisGuidePassed(type)) guides().SetThisGuidePassed(type);
}

// What a step shows

void GuideWindow::OnShowWindowEventHandler() {
    Show(true);
    PushEvent(EventId::kUpdateGuide);
}

void GuideWindow::OnUpdateWindowEventHandler() {
    if (!m_step) {
        log("nil==m_GuideData");
        return;
    }
    // A step without a dialogue doesn't start the typing, so what the last step was still typing
    // has to end here.
    m_isTyping = false;
    m_pictures->removeAllChildren();
    // The picture comes before the girl, who is attached to it and stays away without it.
    showPicture();
    showSpeaker();
    showGirl();
    showPointer();
    showDialogue();
    int sound = m_step->sound;
    int ownSound = isLead() ? m_step->maleSound : m_step->femaleSound;
    // With sound 10, maleSound 21 and femaleSound -1, a male lead is heard with 21 and a female
    // one with 10.
    if (m_step->isPlayer && ownSound != -1) sound = ownSound;
    SoundSystem::m_pMySelf->PlayStoryEffect(sound);
    if (!m_step->notification.empty()) Notifications::get().post(m_step->notification);
    m_skip->setVisible(false);
    // Places mask, pointer and button at once instead of leaving them where the last step had them
    // until the next tick.
    follow();
    log("On_GuideWindow_Update_Event_Handler  m_nGuideType=%d      m_nGuideStep=%d", m_nGuideType,
        m_nGuideStep);
}

void GuideWindow::showPicture() {
    m_picture = m_step->picture.empty() ? nullptr : Sprite::create(m_step->picture);
    if (!m_picture) return;
    m_picture->setPosition(at(m_step->picturePlace));
    m_pictures->addChild(m_picture);
}

bool GuideWindow::isLead() const {
    return localPlayer().GetPlayerType() == 1;
}

void GuideWindow::showSpeaker() {
    const GuideStep& step = *m_step;
    const std::string& own = isLead() ? step.malePortrait : step.femalePortrait;
    Sprite* portrait = nullptr;
    if (step.isPlayer || step.portrait != "-1")
        portrait = Sprite::create(step.isPlayer ? own : step.portrait);
    if (portrait) {
        portrait->setPosition(at(step.portraitPlace));
        if (step.isPortraitMirrored) portrait->setScaleX(-1);
        m_pictures->addChild(portrait, 1);
    }

    // The player's name is shown even without a plate, that of others only where the step names
    // one.
    if (!step.isPlayer && step.namePlate.empty()) return;
    Node* plate = step.namePlate.empty() ? nullptr : Sprite::create(step.namePlate);
    if (!plate) plate = Node::create();  // the name stands there all the same
    plate->setPosition(at(step.namePlatePlace));
    m_pictures->addChild(plate, 1);
    auto* name = Text::create("", "", kNameSize);
    name->setTextColor(kWords);
    name->setVerticalAlignment(VAlign::Center);
    Size size = plate->getContentSize();
    // A plate 200 wide leaves 180 for the name. The bare node that replaces a missing picture has
    // no size, so nothing is limited there.
    if (size.width > 0) name->setTextArea({size.width - 2 * kGap, size.height});
    showFitting(name, step.isPlayer ? localPlayer().GetPlayerName() : step.speaker);
    name->setPosition(plate->getMiddle());
    plate->addChild(name);
}

void GuideWindow::showGirl() {
    if (!m_picture || m_step->portrait != "-1") return;
    // Devices of grade 0 get a still picture instead of the animation.
    Node* girl = UtilityHelpFunction::getOptimizeGrade() != 0
                     ? AnimationEx::CreateBuilderEffect(kGirl, m_step->girlAnimation)
                     : Sprite::create(kGirlPicture);
    if (!girl) return;
    girl->setPosition(kGirlPlace);
    m_picture->addChild(girl);
}

void GuideWindow::showPointer() {
    m_pointer->removeAllChildren();
    // Turns the node around the effects, so a hint that is added later is turned as well.
    m_pointer->setRotation(m_step->pointerRotation);
    if (m_step->pointerEffect != -1) addPointer(m_step->pointerEffect);
}

void GuideWindow::addPointer(int effect) {
    // The effect's number serves as the tag, so repeated taps beside the highlight add the hint
    // only once.
    if (m_pointer->getChildByTag(effect)) return;  // another one would show nothing new
    if (Node* pointer = AnimationEx::CreateBuilderEffect(effect)) m_pointer->addChild(pointer, 0, effect);
}

void GuideWindow::showDialogue() {
    m_dialogue->setString("");
    if (m_step->dialogue.empty()) return;
    m_isTyping = true;
    m_typed = 0;
    m_dialogue->setPosition(at(m_step->dialoguePlace));
    // A missing width is -1 and becomes 0 here.
    m_dialogue->setTextArea({float(std::max(m_step->dialogueWidth, 0)), kDialogueHeight});
}

// The highlight

Node* GuideWindow::findWidget() const {
    // Of two windows with such a widget, the one on top is meant.
    const std::vector<Ref<Node>> windows = UISystem::m_pMySelf->GetUILayer()->getChildren();
    // Goes from the last child to the first. The guide's own window is left out, so that its nodes
    // are never taken for the target.
    for (size_t i = windows.size(); i-- > 0;) {
        if (windows[i] == GetRootNode()) continue;
        if (Node* found = findShown(windows[i], m_step->widget)) return found;
    }
    // Widgets that stand outside the UI layer are found from the scene.
    return findShown(Director::get().getScene(), m_step->widget);
}

Rect GuideWindow::findHighlight() const {
    if (!m_step->widget.empty()) {
        Node* widget = findWidget();
        if (!widget) return {};
        // Scrolling comes before measuring, or the box would be that of the old position.
        bringIntoView(widget);
        return boxOnScreen(widget);
    }
    const GuideStep::Highlight& place = m_step->highlight;
    float width = float(place.width), height = float(place.height);
    // Turns the middle into the lower left corner: 300, 200 with a size of 100 by 60 gives 250,
    // 170. Without a size in the table the width is -1, which follow() takes for no highlight.
    return {float(place.x) - width / 2, float(place.y) - height / 2, width, height};
}

void GuideWindow::follow() {
    m_highlight = findHighlight();
    bool hasWidget = !m_step->widget.empty();
    bool isThere = m_highlight.width > 0 && m_highlight.height > 0;
    GuideMask::Hole hole;
    if (isThere) hole = {m_step->holePicture, m_highlight, m_step->highlight.rotation};
    m_mask->show(m_step->maskColor, hole);
    // Hidden only while a widget is wanted and can't be found, so the player sees the game
    // meanwhile. A step that highlights nothing is dark all over.
    m_mask->setVisible(isThere || !hasWidget);

    Vec2 middle = m_highlight.center();
    m_pointer->setVisible(m_pointer->getChildrenCount() > 0 && (isThere || !hasWidget));
    // A place of its own counts only in steps without a widget; otherwise the pointer goes with
    // the highlight.
    m_pointer->setPosition(hasWidget || m_step->pointerPlace.x == -1 ? middle : at(m_step->pointerPlace));

    // The button stands beside the highlight, towards the middle of the screen.
    Size size = m_skip->getContentSize(), screen = Director::get().getVisibleSize();
    if (m_step->clickAnywhere || !isThere) return m_skip->setPosition({size.width / 2, size.height / 2});
    // Half of both widths and a gap keep the two apart: a highlight 300 wide and a button 100 wide
    // give 210, while one 60 wide gives 90 and so the minimum of 140.
    float distance = std::max(kSkipDistance, (m_highlight.width + size.width) / 2 + kGap);
    float x = middle.x <= screen.width / 2 ? middle.x + distance : middle.x - distance;
    // Keeps the whole button on the screen when the highlight lies near an edge.
    m_skip->setPosition({std::clamp(x, size.width / 2, screen.width - size.width / 2),
                         std::clamp(middle.y, size.height / 2, screen.height - size.height / 2)});
}

// Time

void GuideWindow::onTick() {
    if (!m_step) return;
    // Measured in every tick, because the widget may move, appear or vanish while the step is
    // shown.
    follow();
    m_typingTicks = m_isTyping ? m_typingTicks + 1 : 0;
    if (m_isTyping && m_typingTicks % 2 == 0) {
        // One character in every second tick. m_typed counts bytes and moves on by a whole UTF-8
        // character, so substr() never cuts one in two.
        utf8::next(m_step->dialogue, m_typed);
        m_dialogue->setString(m_step->dialogue.substr(0, m_typed));
        m_isTyping = m_typed < m_step->dialogue.size();
    }
    // A set m_step means that the guide is in the table, so guide() isn't null here. The count
    // runs only for guides that can be skipped.
    if (guide()->canSkip && ++m_skipTicks >= kSkipTicks) m_skip->setVisible(true);
    ++m_stepTicks;
}

void GuideWindow::endTyping() {
    m_isTyping = false;
    m_dialogue->setString(m_step->dialogue);
}

// Touches

bool GuideWindow::touchBegan(const Touch& touch) {
    if (!Guide_IsGuiding()) return false;
    // True keeps the touch in this window. In the first two ticks of a step that holds for the
    // highlight as well, so one tap can't act on two steps.
    if (m_stepTicks < kFreshTicks || m_step->clickAnywhere) return true;
    // The widget may have moved since the last tick, and the touch has to be compared with where
    // it is now.
    follow();
    // What is to be touched isn't there (yet): nobody gets stuck.
    if (!m_step->widget.empty() && m_highlight.width <= 0) return false;
    // Inside the highlight the touch goes on to the widget; everywhere else it is caught and ends
    // in touchEnd().
    return !m_highlight.contains(touch.position);
}

void GuideWindow::touchEnd(const Touch&) {
    // The guide may have ended, or its step changed, while the finger was down.
    if (!m_step || m_stepTicks < kFreshTicks) return;
    // While the text is still being typed a tap only completes it; the next one leads on, or shows
    // the hint where the highlight has to be touched.
    if (m_isTyping)
        endTyping();
    else if (m_step->clickAnywhere)
        Guide_Next();
    else
        addPointer(kHint);
}
