#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Node.h"

namespace engine {

// What an effect file (".effect") says: pictures, texts and particles whose properties change along
// sequences. The bytes are described in docs/effects.md. Parsed files are kept, so that an effect shown for
// every hit is read once.
struct EffectData : Object {
    struct Value {  // numbers, colours, sizes as up to four floats; names and files as text
        std::vector<float> numbers;
        std::string text;
    };
    struct Key {
        float time = 0;
        Value value;
        int easing = 0;
        float easingParameter = 0;
    };
    struct Property {
        std::string name;
        int type = 0;
        std::string memberName;
        Value value;
    };
    struct Track {
        int sequence = 0;
        std::string property;
        int type = 0;
        std::vector<Key> keys;
    };
    struct Part {
        std::string className;
        int memberTarget = 0;  // 0: none; otherwise the owner is told of this node by memberName
        std::string memberName;
        std::vector<Track> tracks;
        std::vector<Property> properties;
        std::vector<Part> children;
    };
    struct Sequence {
        float duration = 0;
        std::string name;
        int id = 0;
        int chainedId = -1;
        std::vector<std::pair<float, std::string>> callbacks;
        std::vector<std::pair<float, std::string>> sounds;
    };

    std::string file;
    std::vector<Sequence> sequences;
    int autoPlayId = -1;
    Part root;
    bool complete = true;  // false: the file was damaged, this is what could be read

    // Null and one log line when the file is missing or no effect file at all.
    static EffectData* load(const std::string& file);
    static EffectData* parse(const std::string& bytes, const std::string& file);
    std::string write() const;  // the bytes of such a file
    // Every picture that the nodes name, without their folder, in tree order.
    std::vector<std::string> pictures() const;
    static void clearCache();
};

// A playing effect: a plain node with sequences.
class EffectNode : public Node {
public:
    // Runs a sequence from its start, without easing over from the one before.
    void runSequence(int id);
    void runSequence(const std::string& name);
    int getRunningSequence() const { return m_sequence; }  // -1: none
    void setTimeScale(float scale) { m_timeScale = scale; }
    // Called at the end of a sequence that is not followed by another; may delete the effect.
    void setCompletedHandler(std::function<void(const std::string& sequence)> handler) {
        m_completed = std::move(handler);
    }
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
    struct Animated {
        Weak<Node> node;
        const EffectData::Part* part;
    };
    void apply(float from, float to);

    Ref<EffectData> m_data;
    std::vector<Animated> m_animated;
    int m_sequence = -1;
    float m_time = 0;
    float m_timeScale = 1;
    std::function<void(const std::string&)> m_completed;
    std::function<void(const std::string&)> m_called;
    std::function<void(const std::string&)> m_sounded;
};

// Makes the nodes of an effect. Classes of one's own are registered by name; an owner hears of named members.
class EffectReader {
public:
    using Factory = std::function<Node*()>;
    // (target, name, node) -> taken?
    using MemberHandler = std::function<bool(int target, const std::string& name, Node* node)>;

    explicit EffectReader(const std::string& imageRoot = "") : m_imageRoot(imageRoot) {}
    void registerClass(const std::string& className, Factory factory) {
        m_factories[className] = std::move(factory);
    }
    void setMemberHandler(MemberHandler handler) { m_member = std::move(handler); }
    void setLoadedHandler(std::function<void(Node* node)> handler) { m_loaded = std::move(handler); }

    // Null when the file is missing. The auto-play sequence starts by itself when the node comes on screen.
    EffectNode* read(const std::string& file);

private:
    Node* build(const EffectData::Part& part, EffectNode* effect);

    std::string m_imageRoot;
    std::map<std::string, Factory> m_factories;
    MemberHandler m_member;
    std::function<void(Node*)> m_loaded;
};

}  // namespace engine
