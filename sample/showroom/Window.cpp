// A window as the game has them: widgets from a layout, a list that is filled from a template, and a closing
// animation.
#include "Room.h"
#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/Find.h"
#include "engine/Layout.h"
#include "engine/ListView.h"
#include "engine/Text.h"

using namespace engine;

namespace showroom {

namespace {

const char* const kLayout = "showroom/Letters.LayoutJson";

// The window itself is no part of the scene; only its widgets are, while it is open.
class LetterWindow : public Node {
public:
    static LetterWindow* create(Node* layer) { return make<LetterWindow>(layer); }
    bool init(Node* layer) {
        m_layer = layer;
        return Node::init();
    }
    ~LetterWindow() override {
        if (m_root) m_root->removeFromParent();
    }

    void open() {
        if (m_root) return;
        m_root = layout::load(kLayout);
        if (!m_root) return;  // the log names the cause
        m_layer->addChild(m_root, 100);

        auto* list = need<ListView>(m_root, "letter_list");
        Ref<Widget> row = list->getItem(0);  // outlives the emptied list
        list->removeAllItems();
        for (const char* title : {"A letter from the capital", "You have won a tournament",
                                  "The smith is done", "News from the border", "A present"}) {
            Widget* letter = row->clone();
            need<Text>(letter, "letter_title")->setString(title);
            list->pushBackItem(letter);
        }

        // Handlers may destroy the window that they belong to.
        bind("letter_take", [list] { list->removeAllItems(); });
        bind("letter_close", [this] { close(); });
        bind("letters", [this] { close(); });  // the shade around it
        layout::play(kLayout, "Animation0");
        layout::play(kLayout, "Shine");
    }

    void close() {
        Node* window = need(m_root, "root");
        if (!window) return;
        // Nothing reacts while it shrinks.
        Panel* blocker = Panel::create();
        blocker->setContentSize(Director::get().getVisibleSize());
        blocker->setTouchEnabled(true);
        m_root->addChild(blocker, 99999);
        window->runAction(sequence({easeBackIn(scaleTo(0.28f, 0)), call([this] {
                                        m_root->removeFromParent();
                                        m_root = nullptr;
                                    })}));
    }

private:
    void bind(const std::string& name, std::function<void()> action) {
        auto* widget = need<Widget>(m_root, name);
        if (!widget) return;
        widget->setTouchHandler([action](Widget*, TouchPhase phase) {
            if (phase == TouchPhase::Ended) action();
        });
    }

    Node* m_layer = nullptr;  // lives longer than its windows
    Ref<Widget> m_root;
};

}  // namespace

void fillWindow(Board& board) {
    Widget* stage = board.card("Touch here to open the window again", 6, 3);
    Ref<LetterWindow> window = LetterWindow::create(Director::get().getScene());
    stage->setUserObject(window);
    stage->setTouchEnabled(true);
    stage->setTouchHandler([bare = window.get()](Widget*, TouchPhase phase) {
        if (phase == TouchPhase::Ended) bare->open();
    });
    window->open();
}

}  // namespace showroom
