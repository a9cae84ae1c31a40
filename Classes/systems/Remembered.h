#pragma once

#include <cstdint>
#include <map>
#include <tuple>

// Counts the changes of what the game knows of its player. Server messages count by themselves; whatever else
// changes the player's state, a window that moves a hero for example, calls note().
class PlayerChanges {
public:
    static void note() { ++s_count; }
    static uint64_t count() { return s_count; }
    static bool isUnderWay() { return s_handled > 0; }

    // Lives while a server message is handled. Nothing is remembered meanwhile, for windows ask in the midst
    // of it.
    class Handling {
    public:
        Handling() { ++s_handled; }
        ~Handling() {
            --s_handled;
            note();
        }
        Handling(const Handling&) = delete;
        Handling& operator=(const Handling&) = delete;
    };

private:
    static inline uint64_t s_count = 1;
    static inline int s_handled = 0;
};

// The answers to a question that is asked in every frame, as red dots are. They are worked out again only
// when the player's state may have changed:
//     bool HeroDataManager::IsCanUpStar(int64_t heroId) const {
//         return m_canUpStar.ask([&] { return ...; }, heroId);
//     }
//     Remembered<bool, int64_t> m_canUpStar;
// Not for answers that depend on the clock.
template <class Answer, class... Key>
class Remembered {
public:
    template <class WorkOut>
    Answer ask(const WorkOut& workOut, const Key&... key) const {
        if (PlayerChanges::isUnderWay()) return workOut();
        if (m_count != PlayerChanges::count()) {
            m_answers.clear();
            m_count = PlayerChanges::count();
        }
        auto known = m_answers.find({key...});
        if (known != m_answers.end()) return known->second;
        Answer answer = workOut();
        if (m_count == PlayerChanges::count()) m_answers.emplace(std::tuple<Key...>(key...), answer);
        return answer;
    }

private:
    mutable uint64_t m_count = 0;
    mutable std::map<std::tuple<Key...>, Answer> m_answers;
};
