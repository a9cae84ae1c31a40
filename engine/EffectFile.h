#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Node.h"

namespace engine {

// How a value is stored in an effect file. The numbers are the file's.
enum class EffectType : uint8_t {
    Position = 0,
    Size = 1,
    Point = 2,
    PointLock = 3,
    Scale = 4,
    Degrees = 5,
    Integer = 6,
    Float = 7,
    FloatVariance = 8,
    Check = 9,
    SpriteFrame = 10,
    Texture = 11,
    Byte = 12,
    Color = 13,
    ColorVariance = 14,
    Flip = 15,
    Blend = 16,
    BitmapFont = 17,
    Text = 18,
    Font = 19,
    LabelledInteger = 20,
    Callback = 21,
    Animation = 22,
    SubFile = 23,
    String = 24,
    ControlCallback = 25,
    FloatScale = 26,
    FloatPair = 27,
};

// What an effect file (".effect") says: pictures, texts and particles whose properties change along
// sequences. The bytes and the names are described in docs/effects.md.
struct EffectFile : Object {
    struct Value {
        std::vector<double> numbers;
        std::vector<std::string> texts;  // a sprite frame has two: its sheet and the picture
    };
    struct Key {
        float time = 0;
        int easing = 0;
        float easingParameter = 0;
        Value value;
    };
    struct Track {  // one property of one node in one sequence
        int sequence = 0;
        std::string property;
        EffectType type = EffectType::Position;
        std::vector<Key> keys;
    };
    struct Property {
        std::string name;
        EffectType type = EffectType::Position;
        int platform = 0;
        Value value;
    };
    struct Part {  // a node with everything below it
        std::string className;
        std::string controller;  // only in script-controlled files
        int memberTarget = 0;    // 0: none; otherwise the owner is told of this node by memberName
        std::string memberName;
        std::vector<Track> tracks;
        std::vector<Property> properties;
        std::vector<Property> extraProperties;
        std::vector<Part> children;
    };
    struct Callback {
        float time = 0;
        std::string name;
        int type = 0;
    };
    struct Sound {
        float time = 0;
        std::string file;
        float pitch = 1, pan = 0, gain = 1;
    };
    struct Sequence {
        float duration = 0;
        std::string name;
        int id = 0;
        int chainedId = -1;  // follows at the end; the sequence's own id makes it loop
        std::vector<Callback> callbacks;
        std::vector<Sound> sounds;
    };

    std::string file;
    bool scriptControlled = false;
    std::vector<Sequence> sequences;
    int autoPlayId = -1;
    Part root;
    bool complete = true;  // false: the file is damaged, this is what could be read

    const Sequence* findSequence(int id) const;

    // Reads a file named from the resource root or, failing that, from `folder`. Parsed files are kept, so
    // that an effect shown for every hit is read once. Null and one log line when the file is missing or no
    // effect file.
    static EffectFile* load(const std::string& file, const std::string& folder = "");
    static EffectFile* parse(const std::string& bytes, const std::string& file);
    static void clearCache();  // after files were replaced

    // The bytes of such a file.
    std::string write() const;
    // Every picture that the nodes name outside sprite sheets, without their folder, in tree order and as
    // often as it is named. A texture without a name is listed as an empty text.
    std::vector<std::string> pictures() const;
};

// A playing effect: a plain node with sequences. The first one starts by itself when the node comes on
// screen.
class EffectNode : public Node {
public:
    // Runs a sequence from its start, without easing over from the one before. An unknown one is logged and
    // counts as an empty one: its end is reported as well.
    void runSequence(int id);
    void runSequence(const std::string& name);
    int getRunningSequence() const { return m_sequence ? m_sequence->id : -1; }
    void setTimeScale(float scale) { m_timeScale = scale; }

    // Called once for each run, when its last sequence has ended or, in a loop, after the first pass. May
    // delete the effect.
    void setCompletedHandler(std::function<void(const std::string& sequence)> handler) {
        m_completed = std::move(handler);
    }
    // Called when the time of a callback or a sound is reached; may delete the effect as well. Without a
    // handler they are passed over.
    void setCallbackHandler(std::function<void(const std::string& name)> handler) {
        m_called = std::move(handler);
    }
    void setSoundHandler(std::function<void(const std::string& file)> handler) {
        m_sounded = std::move(handler);
    }

    void update(float dt) override;
    void onEnter() override;

private:
    friend class EffectReader;
    EffectNode() = default;

    struct Setting;
    struct Channel {  // a property that a sequence moves
        Weak<Node> node;
        const Setting* setting;
        const EffectFile::Track* track;
        const EffectFile::Property* rest;  // the node's own value; null when the file gives none
        int shownKey;                      // for pictures, which change only from key to key
    };
    static const Setting* findSetting(const std::string& name);
    void prepare(Node* node, const EffectFile::Part& part);
    void run(const EffectFile::Sequence* sequence);
    void start(const EffectFile::Sequence* sequence);
    void show();
    bool report(float from, float to);
    bool finishPass();

    Ref<EffectFile> m_data;
    std::string m_imageRoot;
    std::vector<Channel> m_channels;
    const EffectFile::Sequence* m_sequence = nullptr;
    std::vector<const EffectFile::Sequence*> m_passed;  // of this run
    int m_run = 0;                                      // tells whether a handler has started another one
    float m_time = 0;
    float m_timeScale = 1;
    bool m_fresh = false;     // at the very start of a sequence
    bool m_reported = false;  // the end of this run
    Callback<void(const std::string&)> m_completed;
    Callback<void(const std::string&)> m_called;
    Callback<void(const std::string&)> m_sounded;
};

// Makes the nodes of an effect. Classes of one's own are registered by name; an owner hears of named members.
class EffectReader {
public:
    using Factory = std::function<Node*()>;
    // (target, name, node) -> taken?
    using MemberHandler = std::function<bool(int target, const std::string& name, Node* node)>;

    // `imageRoot` stands before the names of pictures, such as "ql_resource/effect/image/".
    explicit EffectReader(const std::string& imageRoot = "") : m_imageRoot(imageRoot) {}
    void registerClass(const std::string& className, Factory factory) {
        m_factories[className] = std::move(factory);
    }
    void setMemberHandler(MemberHandler handler) { m_member = std::move(handler); }
    // Hears of every node of a registered class when all below it is there and named members are known.
    void setLoadedHandler(std::function<void(Node* node)> handler) { m_loaded = std::move(handler); }

    // Null when the file is missing; a damaged one shows what could be read.
    EffectNode* read(const std::string& file);

private:
    Node* build(const EffectFile::Part& part, EffectNode* effect);
    Node* createNode(const EffectFile::Part& part);

    std::string m_imageRoot;
    int m_depth = 0;  // of files within files
    int m_nodes = 0;
    std::map<std::string, Factory> m_factories;
    MemberHandler m_member;
    std::function<void(Node*)> m_loaded;
};

}  // namespace engine
