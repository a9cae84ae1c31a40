/*
 * Builds a tree of nodes from a parsed effect file and then moves it frame by frame. Reading goes
 * down the tree: each part becomes a node, gets its own values, and its tracks become channels of
 * the effect. From then on only the channels and the running sequence matter: each update advances
 * the time, shows the channels, calls out callbacks and sounds, and passes on to the chained
 * sequence. Channels and sequences are pointers into the file's data, which the effect holds for
 * that reason, so that data must not change while an effect uses it.
 */
#include "engine/DrawNodes.h"
#include "engine/Easing.h"
#include "engine/EffectFile.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Particles.h"
#include "engine/Text.h"

namespace engine {

namespace {

using Value = EffectFile::Value;

// Sequences shorter than this last for one frame, so that a loop of them cannot hold up the program.
constexpr float kShortest = 0.001f;

// The file's codes for easing.
constexpr Easing kEasings[] = {Easing::Linear,       Easing::Hold,      Easing::ElasticIn, Easing::ElasticOut,
                               Easing::ElasticInOut, Easing::In,        Easing::Out,       Easing::InOut,
                               Easing::SineIn,       Easing::SineOut,   Easing::SineInOut, Easing::BackIn,
                               Easing::BackOut,      Easing::BackInOut, Easing::BounceIn,  Easing::BounceOut,
                               Easing::BounceInOut};

// The clamp comes before the conversion because easings such as BackOut overshoot: an opacity of
// 260 becomes 255 instead of an undefined byte. Fractions are cut off, so 254.9 gives 254.
uint8_t toByte(float value) {
    return uint8_t(std::clamp(value, 0.0f, 255.0f));
}

BlendFactor toBlendFactor(float value) {
    return BlendFactor(std::clamp(int(value), 0, int(BlendFactor::OneMinusDstAlpha)));
}

// A file is named from the resource root or from the pictures' folder.
std::string resolve(const std::string& name, const std::string& imageRoot) {
    // The second choice is not checked here; a file found in neither place goes on under its name
    // in the pictures' folder.
    return Files::get().exists(name) ? name : imageRoot + name;
}

bool isFile(const EffectFile::Property& property) {
    return std::string_view(property.name) == "file";
}

// Needs at least one text. With two, the first is the sheet and the second the picture in it; with
// one, or with an empty sheet name, the text is a picture file. Only files get the folder in
// front, not the name within a sheet. An empty picture leaves the sprite as it is.
void showPicture(Node* node, const Value& value, const std::string& imageRoot) {
    Sprite* sprite = dynamic_cast<Sprite*>(node);
    const std::string& picture = value.texts.back();
    if (!sprite || picture.empty()) return;
    if (value.texts.size() < 2 || value.texts[0].empty())
        sprite->setTexture(imageRoot + picture);
    else if (SpriteFrames::get().add(imageRoot + value.texts[0]))
        sprite->setFrame(picture);
}

}  // namespace

// A property by the name that files use for it.
struct EffectNode::Setting {
    std::string_view name;
    // Serves twice: its length is how many numbers a value must have, and its contents are what a
    // node returns to when the file gives no value of its own.
    std::vector<float> usual;  // as many numbers as it takes; pictures and texts take none
    // Exactly one of the two setters is filled in. The rest of the code asks for setTexts to tell
    // the kinds apart, so a new entry must keep to this.
    void (*setNumbers)(Node* node, const float* n);
    void (*setTexts)(Node* node, const Value& value, const std::string& imageRoot);
    bool steps;  // changes at its keys, without steps between
};

const EffectNode::Setting* EffectNode::findSetting(const std::string& name) {
    // Static, because channels keep pointers to the entries for as long as their effect lives.
    static const Setting kSettings[] = {
        {"position",
         {0, 0},
         [](Node* node, const float* n) { node->setPosition(n[0], n[1]); },
         nullptr,
         false},
        {"scale", {1, 1}, [](Node* node, const float* n) { node->setScale(n[0], n[1]); }, nullptr, false},
        {"rotation", {0}, [](Node* node, const float* n) { node->setRotation(n[0]); }, nullptr, false},
        {"opacity",
         {255},
         [](Node* node, const float* n) { node->setOpacity(toByte(n[0])); },
         nullptr,
         false},
        {"color",
         {255, 255, 255},
         [](Node* node, const float* n) {
             node->setColor({toByte(n[0]), toByte(n[1]), toByte(n[2])});
         },
         nullptr,
         false},
        {"visible", {1}, [](Node* node, const float* n) { node->setVisible(n[0] != 0); }, nullptr, true},
        {"size",
         {0, 0},
         [](Node* node, const float* n) {
             node->setContentSize({n[0], n[1]});
         },
         nullptr,
         false},
        {"anchor",
         {0, 0},
         [](Node* node, const float* n) {
             node->setAnchorPoint({n[0], n[1]});
         },
         nullptr,
         false},
        {"z", {0}, [](Node* node, const float* n) { node->setLocalZ(int(n[0])); }, nullptr, true},
        {"tag", {0}, [](Node* node, const float* n) { node->setTag(int(n[0])); }, nullptr, true},
        {"flip",
         {0, 0},
         [](Node* node, const float* n) {
             // Properties for one kind of node are passed over silently on the others, here and in
             // the entries below.
             Sprite* sprite = dynamic_cast<Sprite*>(node);
             if (!sprite) return;
             sprite->setFlipX(n[0] != 0);
             sprite->setFlipY(n[1] != 0);
         },
         nullptr,
         true},
        {"blend",
         {0, 0},
         [](Node* node, const float* n) {
             Sprite* sprite = dynamic_cast<Sprite*>(node);
             if (sprite) sprite->setBlend({toBlendFactor(n[0]), toBlendFactor(n[1])});
         },
         nullptr,
         true},
        {"fontSize",
         {20},
         [](Node* node, const float* n) {
             if (Text* text = dynamic_cast<Text*>(node)) text->setFontSize(n[0]);
         },
         nullptr,
         true},
        {"picture", {}, nullptr, showPicture, true},
        {"name",
         {},
         nullptr,
         [](Node* node, const Value& value, const std::string&) { node->setName(value.texts[0]); },
         true},
        {"font",
         {},
         nullptr,
         [](Node* node, const Value& value, const std::string& imageRoot) {
             // A Text takes the font's name as it stands, while a BitmapText needs a file, which
             // is looked up first.
             if (Text* text = dynamic_cast<Text*>(node)) text->setFontName(value.texts[0]);
             if (BitmapText* text = dynamic_cast<BitmapText*>(node))
                 text->setFntFile(resolve(value.texts[0], imageRoot));
         },
         true},
        {"text",
         {},
         nullptr,
         [](Node* node, const Value& value, const std::string&) {
             if (TextHolder* text = dynamic_cast<TextHolder*>(node)) text->setString(value.texts[0]);
         },
         true},
    };
    for (const Setting& setting : kSettings)
        if (name == setting.name) return &setting;
    return nullptr;
}

// Gives a fresh node its own values and keeps in mind what the sequences will move.
void EffectNode::prepare(Node* node, const EffectFile::Part& part) {
    // Goes by what the value holds, not by its EffectType. Surplus numbers are allowed and
    // ignored: three numbers for a scale pass, one does not.
    auto hasTypeOf = [](const Setting& setting, const Value& value) {
        return setting.setTexts ? !value.texts.empty() : value.numbers.size() >= setting.usual.size();
    };
    auto fits = [&](const std::string& name, const Setting* setting, const Value& value) {
        const bool good = setting && hasTypeOf(*setting, value);
        if (!good)
            log("%s: a %s has no property \"%s\" of this type", m_data->file.c_str(), part.className.c_str(),
                name.c_str());
        return good;
    };
    // Extra properties come second, so they win where both lists set the same property.
    for (const auto* properties : {&part.properties, &part.extraProperties}) {
        for (const EffectFile::Property& property : *properties) {
            if (isFile(property)) continue;  // was needed to make the node
            const Setting* setting = findSetting(property.name);
            if (!fits(property.name, setting, property.value)) continue;
            if (setting->setTexts) {
                setting->setTexts(node, property.value, m_imageRoot);
                continue;
            }
            // Must hold the longest list of usual values, as must the array in show(). Color is
            // the longest now, with three.
            float numbers[8];
            std::copy_n(property.value.numbers.begin(), setting->usual.size(), numbers);
            setting->setNumbers(node, numbers);
        }
    }
    for (const EffectFile::Track& track : part.tracks) {
        const Setting* setting = findSetting(track.property);
        if (track.keys.empty() || !fits(track.property, setting, track.keys[0].value)) continue;
        const EffectFile::Property* rest = nullptr;
        // There is no break, so the last of several equal names counts, just as the last one set
        // above is what the node shows. Extra properties are not considered as a value to return
        // to.
        for (const EffectFile::Property& property : part.properties)
            if (property.name == track.property && hasTypeOf(*setting, property.value)) rest = &property;
        m_channels.push_back({node, setting, &track, rest, -1});
    }
}

void EffectNode::runSequence(int id) {
    const EffectFile::Sequence* sequence = m_data->findSequence(id);
    if (!sequence) log("%s: there is no sequence %d", m_data->file.c_str(), id);
    run(sequence);
}

void EffectNode::runSequence(const std::string& name) {
    for (const EffectFile::Sequence& sequence : m_data->sequences)
        if (sequence.name == name) return run(&sequence);
    log("%s: there is no sequence \"%s\"", m_data->file.c_str(), name.c_str());
    run(nullptr);
}

// Null stands for an empty sequence of no duration, which ends in the next update and so is
// reported like a real one. It is static because m_sequence and m_passed keep pointers to it.
void EffectNode::run(const EffectFile::Sequence* sequence) {
    static const EffectFile::Sequence kNothing;
    // Lets report() and finishPass() notice that a handler has started another run, even one of
    // the same sequence.
    ++m_run;
    m_passed.clear();
    m_reported = false;
    start(sequence ? sequence : &kNothing);
}

void EffectNode::start(const EffectFile::Sequence* sequence) {
    m_sequence = sequence;
    m_time = 0;
    m_fresh = true;
    // What only other sequences move returns to its own value.
    for (Channel& channel : m_channels) {
        // Makes show() set the first key again, even if it was the last one shown.
        channel.shownKey = -1;
        // A node deleted meanwhile leaves an empty reference and is skipped. Channels of this
        // sequence are left to show().
        if (!channel.node || channel.track->sequence == sequence->id) continue;
        const Setting& setting = *channel.setting;
        if (setting.setTexts) {
            // Pictures and texts have no usual value, so without one from the file they stay as
            // the last sequence left them.
            if (channel.rest) setting.setTexts(channel.node, channel.rest->value, m_imageRoot);
            continue;
        }
        // A scale goes back to the file's value or, without one, to 1, 1.
        std::vector<float> numbers = setting.usual;
        for (size_t i = 0; channel.rest && i < numbers.size(); ++i)
            numbers[i] = float(channel.rest->value.numbers[i]);
        setting.setNumbers(channel.node, numbers.data());
    }
    // Has to come after the loop: when two sequences move the same property of a node, the loop
    // resets it for the other one, and this puts the running one's value on top.
    show();
}

// Puts everything where it belongs at m_time.
void EffectNode::show() {
    for (Channel& channel : m_channels) {
        if (!channel.node || channel.track->sequence != m_sequence->id) continue;
        const std::vector<EffectFile::Key>& keys = channel.track->keys;
        // The search goes on from the key shown last, since time only grows within a sequence;
        // start() sets it back.
        int index = std::max(channel.shownKey, 0);
        // Of several keys with the same time the last one is taken. The next key therefore lies
        // after m_time, and the division below is never by zero.
        while (index + 1 < int(keys.size()) && keys[index + 1].time <= m_time)
            ++index;
        // True also before the first key, whose value then holds: with keys at 1 and 3, time 0.5
        // shows the first key unchanged.
        bool last = index + 1 == int(keys.size()) || m_time < keys[index].time;
        const Setting& setting = *channel.setting;
        // A value that stands still is set once and not in each frame.
        if ((last || setting.steps) && index == channel.shownKey) continue;
        channel.shownKey = index;
        const EffectFile::Key& key = keys[index];
        if (setting.setTexts) {
            setting.setTexts(channel.node, key.value, m_imageRoot);
            continue;
        }
        float numbers[8];
        for (size_t i = 0; i < setting.usual.size(); ++i)
            numbers[i] = float(key.value.numbers[i]);
        if (!last && !setting.steps) {
            const EffectFile::Key& next = keys[index + 1];
            Easing easing = key.easing < int(std::size(kEasings)) ? kEasings[key.easing] : Easing::Linear;
            // With keys at 1 and 3 and values 10 and 20, time 2 is half the way, which gives 15
            // when linear.
            float share = ease(easing, (m_time - key.time) / (next.time - key.time), key.easingParameter);
            for (size_t i = 0; i < setting.usual.size(); ++i)
                numbers[i] += (float(next.value.numbers[i]) - numbers[i]) * share;
        }
        setting.setNumbers(channel.node, numbers);
    }
}

// Calls out what lies after `from` up to `to`. False when a handler has ended this run.
bool EffectNode::report(float from, float to) {
    struct Event {
        float time;
        const Callback<void(const std::string&)>* handler;
        const std::string* text;
    };
    // Collected before anything is called, since a handler may change m_sequence. The stable sort
    // keeps callbacks ahead of sounds of the same time, and each kind in the file's order.
    std::vector<Event> events;
    if (m_called) {
        for (const EffectFile::Callback& callback : m_sequence->callbacks)
            events.push_back({callback.time, &m_called, &callback.name});
    }
    if (m_sounded) {
        for (const EffectFile::Sound& sound : m_sequence->sounds)
            events.push_back({sound.time, &m_sounded, &sound.file});
    }
    std::stable_sort(events.begin(), events.end(),
                     [](const Event& a, const Event& b) { return a.time < b.time; });
    int run = m_run;
    for (const Event& event : events) {
        // The start is left out and the end included, so that adjoining frames call an event once:
        // one at 0.2 belongs to the step from 0.1 to 0.2, not to the one from 0.2 on.
        if (event.time <= from || event.time > to) continue;
        (*event.handler)(*event.text);
        // Whatever is still due is dropped when the handler has started another run or taken the
        // effect off the screen.
        if (run != m_run || !isRunning()) return false;
    }
    return true;
}

// The sequence is over: goes on with the next one. False when nothing is left to do in this frame.
bool EffectNode::finishPass() {
    const EffectFile::Sequence* ended = m_sequence;
    const EffectFile::Sequence* next =
        ended->chainedId >= 0 ? m_data->findSequence(ended->chainedId) : nullptr;
    m_passed.push_back(ended);
    // The chain has come round when the next sequence was already passed. For A, B, A this is at
    // the end of B, so B is the name reported. A missing next one is never found here, as only
    // real sequences are in the list.
    bool repeats = std::find(m_passed.begin(), m_passed.end(), next) != m_passed.end();
    // Keeps the list short in an endless loop, yet not empty, since update() takes an empty list
    // for the beginning of a run.
    if (repeats) m_passed.assign(1, next);
    // The next sequence starts before the handler is called; the other way round it would replace
    // one that the handler has started.
    if (next)
        start(next);
    else
        m_sequence = nullptr;

    // No report while the chain still leads to something new, or after the first report. A
    // sequence below kShortest gives false, which ends the loop in update() for this frame.
    if (m_reported || (next && !repeats)) return m_sequence && ended->duration >= kShortest;
    m_reported = true;
    int run = m_run;
    m_completed(ended->name);
    return m_sequence && run == m_run && isRunning() && ended->duration >= kShortest;
}

void EffectNode::update(float dt) {
    Ref<EffectNode> self(this);  // a handler may delete the effect
    // Only the first step of a run is limited, so that a long frame cannot swallow its opening;
    // chained sequences get their full time.
    if (m_fresh && m_passed.empty()) dt = std::min(dt, kLongestFirstStep);
    // A negative time scale makes the effect stand still, not run backwards.
    float left = std::max(dt * m_timeScale, 0.0f);
    while (m_sequence) {
        float before = m_time;
        // From -1, the first step also takes in events at time 0, even when no time has passed.
        float from = std::exchange(m_fresh, false) ? -1 : before;
        m_time = std::min(before + left, std::max(m_sequence->duration, 0.0f));
        // What is left goes to the next sequence: at 0.4 of 0.5 with a step of 0.3, 0.1 is used
        // and 0.2 carried over.
        left -= m_time - before;
        show();
        // Nodes are moved before handlers are called, so a handler finds them where they belong at
        // this time.
        if (!report(from, m_time) || m_time < m_sequence->duration || !finishPass()) return;
    }
}

void EffectNode::onEnter() {
    Node::onEnter();
    scheduleUpdate();
    // Coming back on screen goes on with the old run, and one started before entering is not
    // replaced.
    if (m_run > 0) return;
    if (m_data->autoPlayId >= 0)
        runSequence(m_data->autoPlayId);
    else if (!m_data->complete)  // may have lost its sequences; whoever waits for the end must hear of it
        run(nullptr);
}

EffectNode* EffectReader::read(const std::string& file) {
    Ref<EffectFile> data = EffectFile::load(file, m_imageRoot);
    if (!data) return nullptr;
    // Only the outermost file resets the count, so files within it share one limit.
    if (m_depth == 0) m_nodes = 0;
    EffectNode* effect = new EffectNode;
    keepUntilFrameEnd(effect);
    effect->m_data = data;
    effect->m_imageRoot = m_imageRoot;
    if (Node* root = build(data->root, effect)) effect->addChild(root);
    return effect;
}

Node* EffectReader::createNode(const EffectFile::Part& part) {
    // Registered classes come first and can thus take the place of built-in ones such as Sprite.
    // Where null is returned, build() puts in a plain node, so the children are not lost.
    auto own = m_factories.find(part.className);
    if (own != m_factories.end()) return own->second();
    const std::string_view name = part.className;
    if (name == "Sprite") return Sprite::create();
    if (name == "Text") return Text::create();
    if (name == "BitmapText") return BitmapText::create();
    if (name == "ColorLayer") return ColorLayer::create({}, 0, 0);
    if (name == "Particles" || name == "Effect") {
        std::string file;
        for (const EffectFile::Property& property : part.properties)
            if (isFile(property) && !property.value.texts.empty()) file = property.value.texts[0];
        if (name == "Particles") return ParticleSystem::create(resolve(file, m_imageRoot));
        constexpr int kDeepest = 8;
        // The outermost file has depth 0, so files can lie eight levels below it.
        if (m_depth >= kDeepest) {
            log("%s: the effect files contain each other", file.c_str());
            return nullptr;
        }
        ++m_depth;
        Node* effect = read(file);
        --m_depth;
        return effect;
    }
    if (name != "Node" && !name.empty())
        log("An effect has a node of the unknown class %s", part.className.c_str());
    return nullptr;
}

Node* EffectReader::build(const EffectFile::Part& part, EffectNode* effect) {
    constexpr int kMostNodes = 5000;  // with those of the files that it contains
    if (++m_nodes > kMostNodes) {
        // Logged only by the first node too many; the count goes on rising while the rest are left
        // out.
        if (m_nodes == kMostNodes + 1) log("%s: too many nodes", effect->m_data->file.c_str());
        return nullptr;
    }
    Node* node = createNode(part);
    bool registered = node && m_factories.count(part.className) > 0;
    if (!node) node = Node::create();
    effect->prepare(node, part);
    for (const EffectFile::Part& child : part.children)
        if (Node* below = build(child, effect)) node->addChild(below);
    // Handlers hear of a node after those below it, and before it is added to its own parent.
    if (part.memberTarget != 0 && m_member) m_member(part.memberTarget, part.memberName, node);
    if (m_loaded && registered) m_loaded(node);
    return node;
}

}  // namespace engine
