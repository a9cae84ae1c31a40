/*
 * A message box with either one button or a left and a right one. init loads the layout and adds
 * the box to the running scene, still hidden; the setters then fill in texts and pictures, and
 * show makes it visible. The numbers 0, 1 and 2 stand for the single, left and right button in the
 * names, in dress and in the actions alike, so their order must stay the same.
 */
#include "ui/CusMessageBox.h"

#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Layout.h"

using namespace engine;

static const char* const kLayout = "CusMessageBox.LayoutJson";
static const char* const kButtons[] = {"btn_one", "btn_tow_l", "btn_tow_r"};
static const int kOrder = 5000;  // as the other message boxes
static const int kBehind = -1;

bool CusMessageBox::init(int mode, bool autoClose) {
    m_mode = mode;
    m_autoClose = autoClose;
    Node* scene = Director::get().getScene();
    // Checked before anything is loaded, since the box has to be added to a scene.
    if (!scene) return false;
    if (Widget* root = layout::load(std::string("ql_resource/ui/") + kLayout)) {
        root->setUserObject(new LayoutOrigin(kLayout));
        // Hidden until show, so that texts and buttons can be set unseen.
        root->setVisible(false);
        addChild(root);
        setRoot(root);
    }
    for (int i = 0; i < 3; ++i) {
        Widget* button = find(kButtons[i]);
        button->setTag(i);
        // Starts as a box with two buttons: left and right are visible, the single one is not.
        button->setVisible(i > 0);
        button->setTouchEnabled(true);
        button->setTouchHandler([this, i](Widget*, TouchPhase phase) {
            // Only the end of a touch counts as a press.
            if (phase == TouchPhase::Ended) onButton(i);
        });
    }
    scene->addChild(this, kOrder);
    return true;
}

void CusMessageBox::setTitle(const std::string& text) {
    setText("bmf_title", text);
}

void CusMessageBox::setInfoText(const std::string& text) {
    setFittingText("bmf_content", text);
}

void CusMessageBox::setBtRes_One(const std::string& normal, const std::string& pressed,
                                 const std::string& disabled, Source source) {
    dress(0, normal, pressed, disabled, source);
}

void CusMessageBox::setBtRes_Left(const std::string& normal, const std::string& pressed,
                                  const std::string& disabled, Source source) {
    dress(1, normal, pressed, disabled, source);
}

void CusMessageBox::setBtRes_Right(const std::string& normal, const std::string& pressed,
                                   const std::string& disabled, Source source) {
    dress(2, normal, pressed, disabled, source);
}

void CusMessageBox::dress(int which, const std::string& normal, const std::string& pressed,
                          const std::string& disabled, Source source) {
    auto* button = find<Button>(kButtons[which]);
    // If the normal picture cannot be loaded, the button keeps its title, size and other pictures
    // from the layout.
    if (!button->loadTextureNormal(normal, source)) return;  // the layout's button can be used as well
    button->setTitle("");                                    // the picture says it
    // Without slicing and at the picture's natural size, the new picture is not stretched to the
    // size of the old button.
    button->setNineSlice(false);
    button->setContentSize(button->getNormalSprite()->getNaturalSize());
    button->loadTextures("", pressed, disabled, source);
}

void CusMessageBox::show() {
    if (!widget()) return;  // nobody could answer
    coverScreen(this, kBehind);
    widget()->setVisible(true);
    layout::play(kLayout, "Animation0");
}

void CusMessageBox::onButton(int which) {
    // The action may remove the box from the scene. This reference keeps it alive until the
    // function is done.
    Ref<CusMessageBox> self(this);
    // A copy, so that the action can be replaced while it runs.
    std::function<void()> action = m_actions[which];
    if (action) action();
    // Closing comes after the action. A button without an action just closes the box; without
    // autoClose the box stays until someone removes it.
    if (m_autoClose) removeFromParent();
}
