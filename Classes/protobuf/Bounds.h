#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace google::protobuf {
class Descriptor;
class Message;
}  // namespace google::protobuf

// What the game may reckon with, whatever a server sends: every reply and push passes here before its handler
// sees it, so that neither managers nor windows need guards against numbers and texts that no game has. All
// limits lie far above what the tables hold, since servers may be newer than they are; codes such as -1 and
// -1000 pass.

// Entries of a list: letters, goods, ranks.
constexpr int kLongestList = 2000;
// Of a list within an entry: the heroes of a fight in the arena's history.
constexpr int kLongestInnerList = 500;
// Records in a whole message: windows show each of them.
constexpr int kMostRecords = 20000;
// Ten times as much of each belongs to a player: nobody is locked out because he never sells anything, or has
// come through very many stages.
constexpr int kBelongings = 10;

// Levels of whatever has levels, by fields whose names end in "level" or "lv", and by properties.
constexpr int64_t kHighestLevel = 1000;
// The same for stars.
constexpr int64_t kMostStars = 30;
// Other numbers of 32 bits and fractions, so that two of them can be added. Ids, hit points, damage and what
// people are ranked by come as they are.
constexpr int64_t kLargestAmount = 1000000000;
// Numbers of 64 bits that are no ids, such as times in milliseconds: a thousand times as much still fits.
constexpr int64_t kLargestLongAmount = 1000000000000000;

// Letters of texts, by the names of their fields; longer ones are cut. Ids, digests and data come as they
// are. Names of people, corps and teams.
constexpr size_t kLongestName = 60;
// What a player says in the chat. Both stand in one line, as they were typed: control characters become
// blanks.
constexpr size_t kLongestWords = 1000;
// All others.
constexpr size_t kLongestText = 20000;

// Brings numbers and texts that lie beyond these limits back to them, and says so in the log. Answers false
// for a message with too long a list: it counts as damaged.
[[nodiscard]] bool keepWithinBounds(google::protobuf::Message& message);

// The same answer for a message that has more records than that while it is still bytes: a record of two
// bytes can become two hundred. What passes here may still be refused there.
[[nodiscard]] bool canBeWithinBounds(const void* bytes, size_t length,
                                     const google::protobuf::Descriptor& type);

// Cuts a text from a web server after so many letters, and says so in the log.
void cutAfterLetters(std::string& text, size_t longest, const char* what);
