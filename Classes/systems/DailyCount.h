#pragma once

// What a player has left of something that he may do so many times a day, or how often he has done it. The
// server names the number, and every night it counts anew without a word. So a count remembers its day: one
// that is used up and of another day reads as a day begins. Nobody is refused by it, his request goes out,
// and the reply brings the new number. Ask left() or doneOf(); don't compare the number with anything.
class DailyCount {
public:
    DailyCount() = default;
    explicit DailyCount(int number) : m_number(number) {}
    DailyCount& operator=(int number) {
        return *this = DailyCount(number);
    }  // as the server has just said it

    // More of them, or one less, where no reply names the number.
    void add(int difference) { m_number += difference; }

    int left(int daily = 1) const;  // of `daily`, where it is known
    int doneOf(int daily) const;
    int number() const { return m_number; }  // as it was said, whenever that was

private:
    static int today();

    int m_number = 0;
    int m_day = today();
};
