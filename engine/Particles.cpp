/*
 * Moves and draws many small squares by settings read from a plist file. Two tables tie each key
 * to a member of Settings and to the values it may have; a file that passes is kept in a cache for
 * further systems. init() takes the texture and the way of moving from the settings, update()
 * ages, moves and emits particles, and draw() builds a quad from each visible one without changing
 * it. The last two need the m_settings that init() sets.
 */
#include "engine/Particles.h"

#include <random>
#include <sstream>

#include "engine/FileCache.h"
#include "engine/Log.h"
#include "engine/Plist.h"

namespace engine {

namespace {

constexpr float kRadians = 3.14159265358979f / 180;
constexpr int kMostParticles = 10000;

// Up to four numbers, and by how much each particle may differ from them in both directions.
struct Spread {
    float value[4] = {};
    float spread[4] = {};
};

// Not the game's source of chance: a fight must go the same way with and without sparks.
float random(float value, float spread) {
    static std::minstd_rand source;
    // The source starts from its default seed in each run and is shared by all systems. With 1.5
    // and a spread of 0.5 the result lies between 1 and 2; without a spread no number is drawn.
    return spread == 0 ? value : value + spread * std::uniform_real_distribution<float>(-1, 1)(source);
}

float random(const Spread& number) {
    return random(number.value[0], number.spread[0]);
}

// Colours are written as in the rest of the engine, 0 to 255.
Color4F randomColor(const Spread& color) {
    float part[4];
    for (int i = 0; i < 4; ++i)
        part[i] = std::clamp(random(color.value[i], color.spread[i]) / 255, 0.0f, 1.0f);
    return {part[0], part[1], part[2], part[3]};
}

}  // namespace

// Members start with the defaults for keys that a file leaves out. The -1 of endSize and endColor
// stands for "not given": a file cannot write it, as 0 is the least value for both.
struct ParticleSystem::Settings {
    std::string picture;
    std::string blend = "normal";
    std::string move = "free";
    Spread amount{{100}, {}};
    Spread rate;
    Spread duration;
    Spread life{{1}, {}};
    Spread area;
    Spread direction{{90}, {}};
    Spread speed;
    Spread gravity;
    Spread pull;
    Spread swirl;
    Spread size{{16}, {}};
    Spread endSize{{-1}, {}};
    Spread color{{255, 255, 255, 255}, {}};
    Spread endColor{{-1}, {}};
    Spread rotation;
    Spread spin;
};

namespace {

using Settings = ParticleSystem::Settings;

struct Text {
    const char* key;
    std::string Settings::*value;
    std::vector<const char*> choices;  // none: anything
};
const Text kTexts[] = {
    {"picture", &Settings::picture, {}},
    {"blend", &Settings::blend, {"normal", "add"}},
    {"move", &Settings::move, {"free", "relative", "grouped"}},
};

struct Numbers {
    const char* key;
    Spread Settings::*value;
    int count;
    float least;
};
// Its negation is also the upper limit of all numbers, so they lie within a million of 0.
constexpr float kAny = -1e6f;
const Numbers kNumbers[] = {
    {"amount", &Settings::amount, 1, 1},
    {"rate", &Settings::rate, 1, 0},
    {"duration", &Settings::duration, 1, 0},
    {"life", &Settings::life, 1, 0.001f},
    {"area", &Settings::area, 2, 0},
    {"direction", &Settings::direction, 1, kAny},
    {"speed", &Settings::speed, 1, kAny},
    {"gravity", &Settings::gravity, 2, kAny},
    {"pull", &Settings::pull, 1, kAny},
    {"swirl", &Settings::swirl, 1, kAny},
    {"size", &Settings::size, 1, 0},
    {"end size", &Settings::endSize, 1, 0},
    {"color", &Settings::color, 4, 0},
    {"end color", &Settings::endColor, 4, 0},
    {"rotation", &Settings::rotation, 1, kAny},
    {"spin", &Settings::spin, 1, kAny},
};

// "12", "0 -200", "1.5 +- 0.5": as many numbers as the property has, and as many again after the sign.
bool readNumbers(const std::string& text, const Numbers& wanted, Spread& result) {
    std::istringstream in(text);
    // Takes away the default or an earlier value, spread included, so that "12" ends with a spread
    // of 0.
    result = {};
    auto read = [&](float* numbers, float least) {
        for (int i = 0; i < wanted.count; ++i)
            if (!(in >> numbers[i]) || !(numbers[i] >= least && numbers[i] <= -kAny)) return false;  // "nan"
        return true;
    };
    if (!read(result.value, wanted.least)) return false;
    std::string sign;
    // The sign is read as a word of its own: "12 13" for a single number and "1.5 +-0.5" both fail
    // on it, and a text that ends here has no spread.
    if (!(in >> sign)) return true;
    return sign == "+-" && read(result.spread, 0) && !(in >> sign);
}

bool readValue(const PlistValue& value, Settings& settings) {
    for (const Text& text : kTexts) {
        if (value.key != text.key) continue;
        settings.*text.value = value.text;
        return text.choices.empty() ||
               std::find(text.choices.begin(), text.choices.end(), value.text) != text.choices.end();
    }
    for (const Numbers& numbers : kNumbers)
        if (value.key == numbers.key) return readNumbers(value.text, numbers, settings.*numbers.value);
    return false;
}

bool readSettings(const std::string& file, Settings& settings) {
    PlistValue root;
    if (!readPlist(file, root)) return false;
    for (const PlistValue& value : root.values) {
        if (readValue(value, settings)) continue;
        log("%s: line %d: particles have no \"%s\" of \"%s\"", file.c_str(), value.line, value.key.c_str(),
            value.text.c_str());
        return false;
    }
    if (settings.amount.value[0] > kMostParticles) {
        log("%s: more than %d particles at a time", file.c_str(), kMostParticles);
        return false;
    }
    // By default as many are born per second as keep the amount alive: 100 with a life of 2 gives
    // 50. Life cannot be 0 here, as its least value is 0.001.
    if (settings.rate.value[0] == 0)
        settings.rate.value[0] = settings.amount.value[0] / settings.life.value[0];
    // The spread comes along, and emit() draws both ends apart: 16 +- 4 alone may still go from 19
    // to 13.
    if (settings.endSize.value[0] < 0) settings.endSize = settings.size;
    if (settings.endColor.value[0] < 0) settings.endColor = settings.color;
    return true;
}

// Null when the file is missing or damaged.
std::shared_ptr<const Settings> settingsOf(const std::string& file) {
    static FileCache<std::shared_ptr<const Settings>> known;
    if (const auto* found = known.find(file)) return *found;
    auto settings = std::make_shared<Settings>();
    // A failure is not stored, so the next create() for this file tries it again.
    if (!readSettings(file, *settings)) return nullptr;
    if (!settings->picture.empty()) settings->picture = Files::get().beside(file, settings->picture);
    return known.add(file, settings);
}

}  // namespace

ParticleSystem* ParticleSystem::create(const std::string& file) {
    return make<ParticleSystem>(file);
}

bool ParticleSystem::init(const std::string& file) {
    const std::shared_ptr<const Settings> settings = settingsOf(file);
    if (!settings) return false;
    if (!settings->picture.empty()) {
        m_texture = TextureCache::get().load(settings->picture);
        if (!m_texture) return false;
    }
    if (settings->move == "relative") m_positionType = PositionType::Relative;
    if (settings->move == "grouped") m_positionType = PositionType::Grouped;
    m_settings = settings;
    return Node::init();
}

void ParticleSystem::stopSystem() {
    m_active = false;
}

void ParticleSystem::resetSystem() {
    m_particles.clear();
    m_elapsed = m_owed = 0;
    m_active = true;
}

void ParticleSystem::onEnter() {
    Node::onEnter();
    scheduleUpdate();
}

void ParticleSystem::emit() {
    const Settings& s = *m_settings;
    Particle particle;
    // The birthplace in the space that draw() expects: the world for free particles, the parent
    // for relative ones. Grouped ones need none, since draw() takes the node's present place.
    if (m_positionType == PositionType::Free) particle.origin = toWorldFromAnchor({});
    if (m_positionType == PositionType::Relative) particle.origin = getPosition();
    particle.position = {random(0, s.area.value[0] / 2), random(0, s.area.value[1] / 2)};
    float direction = random(s.direction) * kRadians, speed = random(s.speed);
    particle.velocity = {std::cos(direction) * speed, std::sin(direction) * speed};
    // A spread can take the life to 0 or below, and the changes per second are divided by it.
    particle.life = std::max(random(s.life), 0.001f);
    particle.size = std::max(random(s.size), 0.0f);
    // Per second, so that the end is reached at death: from 16 to 0 in 2 seconds is -8.
    particle.sizeChange = (std::max(random(s.endSize), 0.0f) - particle.size) / particle.life;
    particle.rotation = random(s.rotation);
    particle.rotationChange = random(s.spin);
    Color4F from = randomColor(s.color), to = randomColor(s.endColor);
    float share = 1 / particle.life;
    particle.color = from;
    particle.colorChange = {(to.r - from.r) * share, (to.g - from.g) * share, (to.b - from.b) * share,
                            (to.a - from.a) * share};
    m_particles.push_back(particle);
    m_hasEmitted = true;
}

void ParticleSystem::update(float dt) {
    const Settings& s = *m_settings;
    auto old = [&](Particle& particle) { return (particle.life -= dt) <= 0; };
    m_particles.erase(std::remove_if(m_particles.begin(), m_particles.end(), old), m_particles.end());
    const bool isPulled = s.pull.value[0] != 0 || s.swirl.value[0] != 0;
    for (Particle& p : m_particles) {
        Vec2 force(s.gravity.value[0], s.gravity.value[1]);
        if (isPulled) {
            // At (10, 0) outwards is (1, 0); a swirl of 50 and a pull of 20 then add up to (-20,
            // 50), and the distance from the centre does not matter.
            Vec2 outwards = p.position.normalized();
            force += Vec2(-outwards.y, outwards.x) * s.swirl.value[0] - outwards * s.pull.value[0];
        }
        p.velocity += force * dt;
        p.position += p.velocity * dt;
        p.size = std::max(p.size + p.sizeChange * dt, 0.0f);
        p.rotation += p.rotationChange * dt;
        p.color = {p.color.r + p.colorChange.r * dt, p.color.g + p.colorChange.g * dt,
                   p.color.b + p.colorChange.b * dt, p.color.a + p.colorChange.a * dt};
    }
    if (m_active) {
        // The fraction is carried over: at 100 per second and 0.016 seconds 1.6 are owed, one is
        // born and 0.6 stay for the next frame.
        m_owed += s.rate.value[0] * dt;
        for (; m_owed >= 1; --m_owed) {
            // When the amount is reached, the rest of the debt is dropped, m_owed going to 1 and
            // then to 0, so that no burst follows once there is room.
            if (int(m_particles.size()) < int(s.amount.value[0]))
                emit();
            else
                m_owed = 1;
        }
        m_elapsed += dt;
        if (s.duration.value[0] > 0 && m_elapsed >= s.duration.value[0]) m_active = false;
    }
    // m_hasEmitted keeps a system that was stopped before its first particle. Removal comes last,
    // as it may drop the last owner and delete the system.
    if (m_removeWhenFinished && m_hasEmitted && !m_active && m_particles.empty()) removeFromParent();
}

void ParticleSystem::draw(Renderer& renderer) {
    if (m_particles.empty()) return;
    // The particles' space is the node's, but for its place: that is the one it had at their birth.
    Transform place = getWorldTransform();
    Vec2 anchor = getAnchorPointInPoints();
    Transform above = getParent() ? getParent()->getWorldTransform() : Transform();
    Vec2 now = place.apply(anchor);
    float opacity = float(getDisplayedOpacity()) / 255;
    Blend blend = m_settings->blend == "add" ? Blend::additive() : Blend::normal();
    for (const Particle& particle : m_particles) {
        Vec2 origin = now;
        if (m_positionType == PositionType::Free) origin = particle.origin;
        if (m_positionType == PositionType::Relative) origin = above.apply(particle.origin);
        // Just the place is replaced: turning or scaling the node still affects particles already
        // in flight.
        place.tx = origin.x;
        place.ty = origin.y;
        // Positive rotation is clockwise with y upwards: at 90 degrees and a half size of 8, right
        // is (0, -8) and up is (8, 0).
        float half = particle.size / 2, turn = -particle.rotation * kRadians;
        Vec2 right(std::cos(turn) * half, std::sin(turn) * half), up(-right.y, right.x);
        Color4F color = particle.color;
        color.a *= opacity;
        Color4B bytes = toBytes(color);
        // This corner goes through the whole transform; the two edges are directions, so they
        // leave out its place, and they are doubled because right and up are half edges.
        Vec2 corner = place.apply(particle.position - right - up);
        Vec2 side(2 * (place.a * right.x + place.c * right.y), 2 * (place.b * right.x + place.d * right.y));
        Vec2 other(2 * (place.a * up.x + place.c * up.y), 2 * (place.b * up.x + place.d * up.y));
        if (!renderer.isVisible(corner, side, other)) continue;
        Vertex* vertex = renderer.beginQuad(m_texture, blend, Shader::Normal);
        vertex[0] = {corner.x, corner.y, 0, 1, bytes};
        vertex[1] = {corner.x + side.x, corner.y + side.y, 1, 1, bytes};
        vertex[2] = {corner.x + other.x, corner.y + other.y, 0, 0, bytes};
        vertex[3] = {corner.x + side.x + other.x, corner.y + side.y + other.y, 1, 0, bytes};
    }
}

}  // namespace engine
