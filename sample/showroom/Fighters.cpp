// Fighters: skeletons whose events are the moments at which a blow hits.
#include "Room.h"
#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/EffectFile.h"
#include "engine/Find.h"
#include "engine/Skeleton.h"
#include "engine/Text.h"

using namespace engine;

namespace showroom {

namespace {

// Sets up two knights who strike each other when touched. A touch only starts the attack
// animation; the harm is done when that animation reports its hit event, which makes the target's
// suffer lower its life, move its bars and show an effect with a number. Each fighter needs fight
// called with the other one before a touch does anything. When an animation other than stand is
// complete, the figure returns to standing.
constexpr float kLife = 1000;

// A knight with a life bar. He strikes when he is touched.
class Fighter : public Widget {
public:
    static Fighter* create(const std::string& skin, bool facesLeft) { return make<Fighter>(skin, facesLeft); }
    bool init(const std::string& skin, bool facesLeft) {
        // Figures of the same files share their data.
        m_figure = Skeleton::create("showroom/knight.json", "showroom/knight.plist");
        if (!m_figure) return false;
        m_figure->setSkin(skin);
        m_figure->setMirrored(facesLeft);
        m_figure->setAnimation(0, "stand", true);
        m_figure->setEventListener([this](int, const std::string&, const std::string& event) {
            if (event == "hit" && m_target) m_target->suffer(180);
        });
        // Only stand loops, so any other animation needs something to follow it.
        m_figure->setCompleteListener([this](int, const std::string& animation) {
            if (animation != "stand") m_figure->setAnimation(0, "stand", true);
        });
        // Must come before addBar, which places the bars above this height.
        setContentSize({140, m_figure->getData()->getHeight()});
        setAnchorPoint({0.5f, 0});
        m_figure->setPosition(70, 0);
        addChild(m_figure);

        // The lost part of the bar fades down behind it.
        m_trail = addBar("ql_resource/ui/style/bar-gold.png");
        m_bar = addBar("ql_resource/ui/style/bar-red.png");
        setTouchEnabled(true);
        return Widget::init();
    }

    void fight(Fighter* target) {
        m_target = target;
        setTouchHandler([this](Widget*, TouchPhase phase) {
            if (phase == TouchPhase::Ended) m_figure->setAnimation(0, "attack", false);
        });
    }

    void suffer(int harm) {
        // A blow that would use up the life fills it again instead of ending the fight: five blows
        // of 180 leave 100, and the sixth sets it back to 1000.
        m_life = m_life > float(harm) ? m_life - float(harm) : kLife;
        m_bar->setPercent(m_life / kLife * 100);
        // Without this, a second blow within half a second would leave two actions pulling at the
        // same bar.
        m_trail->stopAllActions();
        m_trail->runAction(progressTo(0.5f, m_life / kLife * 100));
        // Takes the same track as attack, so a knight who is hit while striking breaks off his own
        // blow.
        m_figure->setAnimation(0, "hurt", false);

        // Effects stand on bones. Which ones a figure has is up to its file.
        const Skeleton::Bone* chest = m_figure->findBone("buff-m");
        Vec2 place = m_figure->getPosition();
        // Bone positions are not mirrored with the figure, so x is turned round here: a bone at 10
        // counts as -10 for the blue knight. Without such a bone the figure's own position is
        // used.
        if (chest) place += {m_figure->isMirrored() ? -chest->worldX : chest->worldX, chest->worldY};
        if (EffectNode* effect = EffectReader("showroom/").read(hitEffect())) {
            effect->setPosition(place);
            effect->setCompletedHandler([effect](const std::string&) { effect->removeFromParent(); });
            addChild(effect, 5);
        }
        auto* number = BitmapText::create(std::to_string(harm), "showroom/numbers.fnt");
        number->setPosition(place + Vec2(0, 60));
        number->runAction(sequence({easeOut(moveBy(0.6f, {0, 90}), 2), fadeOut(0.3f), removeSelf()}));
        addChild(number, 6);
    }

private:
    ProgressNode* addBar(const std::string& file) {
        auto* sprite = Sprite::create(file);
        sprite->setNineSlice(true, {10, 8, 20, 6});
        sprite->setContentSize({110, 14});
        auto* bar = ProgressNode::create(sprite);
        bar->setPosition(70, getContentSize().height + 22);
        bar->setPercent(100);
        addChild(bar);
        return bar;
    }

    Ref<Skeleton> m_figure;
    Ref<ProgressNode> m_bar, m_trail;
    // Weak because the two fighters point at each other; two Refs would keep both alive for good.
    Weak<Fighter> m_target;
    float m_life = kLife;
};

}  // namespace

void fillFighters(Board& board) {
    Widget* arena =
        board.card("Touch a knight: he strikes, and his animation tells when the other one is hit", 6, 3);
    const Size size(arena->getContentSize().width - 24, arena->getContentSize().height - 16);
    Sprite* sky = Sprite::create("showroom/sky.png");
    sky->setContentSize(size);
    Sprite* meadow = Sprite::create("showroom/trees.png");
    meadow->setContentSize({size.width, 170});
    for (Sprite* picture : {sky, meadow}) {
        picture->setAnchorPoint({0, 0});
        picture->setPosition(12, 4);
        arena->addChild(picture);
    }

    Fighter* red = Fighter::create("red", false);
    Fighter* blue = Fighter::create("blue", true);
    red->setName("red");
    blue->setName("blue");
    // Both must exist before either can be given its target.
    red->fight(blue);
    blue->fight(red);
    for (Fighter* fighter : {red, blue}) {
        fighter->setPosition(arena->getMiddle().x + (fighter == red ? -130.0f : 130.0f), 70);
        fighter->setScale(1.25f);
        arena->addChild(fighter);
    }

    // Slows everything but the program's own tick.
    CheckBox* slow = CheckBox::create();
    slow->loadTextures("ql_resource/ui/style/check.png", "ql_resource/ui/style/tick.png");
    slow->setPosition(60, 470);
    // Sets the scale on the shared scheduler, so the other cards slow down as well: at 0.2, one
    // second of animation takes five.
    slow->setSelectedHandler(
        [](CheckBox*, bool selected) { Director::get().scheduler().setTimeScale(selected ? 0.2f : 1); });
    arena->addChild(slow);
    Text* label = Text::create("Slow motion", "", 20);
    label->setColor({40, 50, 80});
    label->setAnchorPoint({0, 0.5f});
    label->setPosition(90, 470);
    arena->addChild(label);
}

void playFighters(Driver& player) {
    player.tap("red");
    player.wait(0.6f);
}

}  // namespace showroom
