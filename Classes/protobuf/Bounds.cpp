/*
 * Keeps messages within sizes and values that the rest of the program can handle.
 * canBeWithinBounds counts the records in the raw bytes without building anything, so a message
 * with far too many can be turned away before it is parsed. keepWithinBounds walks the parsed
 * message with a Checker: too many records or too long a list refuse the whole, while absurd
 * numbers are clamped and long texts cut in place. Which limit applies follows from the names of
 * the fields, so renaming a field can change its limit.
 */
#include "protobuf/Bounds.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/wire_format_lite.h>

#include "base/TextFormat.h"
#include "engine/Log.h"
#include "engine/Utf8.h"
#include "protobuf/ParseMessage.h"
#include "records/Chat.pb.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

// Levels and stars may be negative down to this; the shortcut in Checker::within lets the same
// numbers through.
constexpr int64_t kLowestCode = -1000;

// As it stands it covers every int64_t, so an empty Range means no limit.
struct Range {
    int64_t lowest = std::numeric_limits<int64_t>::min();
    int64_t highest = std::numeric_limits<int64_t>::max();
};

// Just the name is put into small letters, so the ends have to be given that way: "roleId" matches
// "id". It compares letters, not words.
bool endsWith(const std::string& name, std::initializer_list<std::string_view> ends) {
    return std::any_of(ends.begin(), ends.end(), [&name](std::string_view end) {
        return name.size() >= end.size() &&
               std::equal(end.begin(), end.end(), name.end() - std::ptrdiff_t(end.size()),
                          [](char a, char b) { return a == std::tolower(b); });
    });
}

// Also those that come as the values of a sentence. Titles may be longer, and have two lines.
bool isPlayersName(const std::string& name) {
    return endsWith(name, {"name", "logargs", "namesoffirstclearstage", "sender", "attacker", "defender"}) &&
           !endsWith(name, {"activityname", "shopname"});
}

// `name` says what the number means: the field's, or that of the property whose value it is.
Range rangeOf(const std::string& name, FieldDescriptor::CppType type) {
    // Comes first because an id may be any number, and a clamped one would point to something
    // else.
    if (endsWith(name, {"id", "identification", "hero", "equipment"})) return {};  // ids
    const bool isLong = type == FieldDescriptor::CPPTYPE_INT64;
    // What people are ranked by, and what happens in fights: nobody adds it up in 32 bits.
    if (type == FieldDescriptor::CPPTYPE_INT32 &&
        (name == "value" || name == "score" ||
         endsWith(name, {"fighting", "hp", "dps", "hurt", "damage", "damagevalue"})))
        return {};
    // Has to come before the levels: "starLevel" also ends with "level" and would otherwise get
    // their higher or lower limit. With this one, a starLevel of -5000 becomes -1000.
    if (endsWith(name, {"starlevel", "starlv", "star"})) return {kLowestCode, kMostStars};
    if (endsWith(name, {"level", "lv"})) return {kLowestCode, kHighestLevel};
    return isLong ? Range{-kLargestLongAmount, kLargestLongAmount} : Range{-kLargestAmount, kLargestAmount};
}

// The letters that a text may have.
size_t longestText(const Message& message, const std::string& name) {
    // Texts for machines stay whole, since a shortened token or id is worthless. "accountname" is
    // listed here because isPlayersName would otherwise take it for a player's name.
    if (endsWith(name, {"id", "mac", "token", "data", "accountname"}))
        return std::numeric_limits<size_t>::max();
    if (isPlayersName(name)) return kLongestName;
    // Chat words count as spoken when the sender has a role; with a role id of 0 the limit for
    // other texts applies.
    const auto* spoken = dynamic_cast<const PB_ChatMessage*>(&message);
    return spoken && spoken->chatsenderinfo().roleid() != 0 ? kLongestWords : kLongestText;
}

// The bytes of so many letters.
size_t lengthOf(std::string_view text, size_t letters) {
    // Broken bytes are no letters, but take their place.
    constexpr size_t kLargestLetter = 4;
    // A letter has at most four bytes in UTF-8, so what lies beyond cannot belong to the wanted
    // letters and is not decoded. Callers pass no unlimited number here, as the product would
    // overflow: a text is never longer than that limit.
    text = text.substr(0, fittingLength(text, letters * kLargestLetter));
    size_t end = 0;
    // Stops early when next answers zero. For four letters of two bytes each and a limit of three,
    // end becomes 6.
    while (letters > 0 && engine::utf8::next(text, end))
        --letters;
    return end;
}

bool isControl(char letter) {
    // The cast matters: bytes of letters beyond ASCII can be negative as char, for which iscntrl
    // is undefined.
    return std::iscntrl(static_cast<unsigned char>(letter)) != 0;
}

// Walks one message with everything inside it. The count of records, the raised limits and the
// note that something was logged are shared by the whole walk, so each message needs a new
// Checker.
class Checker {
public:
    // Calls itself for inner messages. `longest` limits the lists directly in this message: a
    // single inner message inherits it, an entry of a list gets m_longestInner. After a refusal
    // the message may already be changed in part.
    bool check(Message& message, int longest) {
        // A player brings all his belongings along. The raised limits for inner lists and records
        // stay in force for whatever is checked after him in the same walk.
        if (message.GetDescriptor()->name() == "PB_Player") {
            longest = kLongestList * kBelongings;
            m_longestInner = kLongestInnerList * kBelongings;
            m_mostRecords = kMostRecords * kBelongings;
        }
        if (++m_records > m_mostRecords) return refuse(message, "records", m_records);
        const Reflection& reflection = *message.GetReflection();
        std::vector<const FieldDescriptor*> fields;
        // Lists just the fields that are set, into a vector of its own, so changing values below
        // does not disturb the loop.
        reflection.ListFields(message, &fields);
        for (const FieldDescriptor* field : fields) {
            if (!field->is_repeated()) {
                if (!checkField(message, reflection, *field, longest)) return false;
                continue;
            }
            const int count = reflection.FieldSize(message, field);
            if (count > longest) return refuse(message, field->name().c_str(), count);
            for (int i = 0; i < count; ++i) {
                if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
                    std::string text = reflection.GetRepeatedString(message, field, i);
                    if (shorten(message, *field, text))
                        reflection.SetRepeatedString(&message, field, i, std::move(text));
                } else if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) {
                    // Lists of numbers are limited in length but their values stay as they are, so
                    // there is nothing to do for the other entries.
                    break;
                } else if (!check(*reflection.MutableRepeatedMessage(&message, field, i), m_longestInner)) {
                    return false;
                }
            }
        }
        return true;
    }

private:
    // Handles a field that is not a list. Types without a case here, such as bool, enum, double
    // and the unsigned numbers, pass unchanged.
    bool checkField(Message& message, const Reflection& reflection, const FieldDescriptor& field,
                    int longest) {
        switch (field.cpp_type()) {
            case FieldDescriptor::CPPTYPE_MESSAGE:
                return check(*reflection.MutableMessage(&message, &field), longest);
            case FieldDescriptor::CPPTYPE_INT32:
                reflection.SetInt32(
                    &message, &field,
                    int32_t(within<int64_t>(message, field, reflection.GetInt32(message, &field))));
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                reflection.SetInt64(&message, &field,
                                    within<int64_t>(message, field, reflection.GetInt64(message, &field)));
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                reflection.SetFloat(
                    &message, &field,
                    float(within<double>(message, field, reflection.GetFloat(message, &field))));
                break;
            case FieldDescriptor::CPPTYPE_STRING: {
                std::string text = reflection.GetString(message, &field);
                if (shorten(message, field, text)) reflection.SetString(&message, &field, std::move(text));
                break;
            }
            default:
                break;
        }
        return true;
    }

    template <class Number>  // the widest of its kind
    Number within(const Message& message, const FieldDescriptor& field, Number value) {
        // Spares the lookup by name. It is right only as long as no range in rangeOf is narrower
        // than this one, so a lower limit there has to be considered here too.
        if (value >= kLowestCode && value <= Number(kMostStars)) return value;  // nearly all
        const std::string& name = meaningOf(message, field);
        const Range range = rangeOf(name, field.cpp_type());
        // Not-a-number is the one value unequal to itself. It fails the test above and clamp could
        // not order it, so it counts as 0; infinities are clamped like other numbers.
        const bool isNumber = value == value;
        const Number kept = isNumber ? std::clamp(value, Number(range.lowest), Number(range.highest)) : 0;
        if (kept != value && !m_isReported) {
            m_isReported = true;
            engine::log("%s: %s has an absurd value, %s; it counts as %s", message.GetTypeName().c_str(),
                        name.c_str(), std::to_string(value).c_str(), std::to_string(kept).c_str());
        }
        return kept;
    }

    // False when the text is good as it is.
    bool shorten(const Message& message, const FieldDescriptor& field, std::string& text) {
        const size_t longest = longestText(message, field.name());
        // Names and spoken words have to stay on one line, so line breaks and other control
        // characters in them become spaces. Longer kinds of text keep theirs.
        const bool isBroken = longest <= kLongestWords && std::any_of(text.begin(), text.end(), isControl);
        if (isBroken) std::replace_if(text.begin(), text.end(), isControl, ' ');
        // A text with no more bytes than the allowed letters cannot be too long, so letters are
        // counted only beyond that. Six letters of three bytes against a limit of ten: 18 bytes
        // are counted, all six fit, and the length stays 18.
        const size_t length = text.size() > longest ? lengthOf(text, longest) : text.size();
        if (length < text.size() && !m_isReported) {
            m_isReported = true;
            engine::log("%s: %s has %zu bytes; what follows the first %zu letters is cut",
                        message.GetTypeName().c_str(), field.name().c_str(), text.size(), longest);
        }
        const bool isChanged = isBroken || length < text.size();
        text.resize(length);
        return isChanged;
    }

    // A property says by its type what its value is.
    static const std::string& meaningOf(const Message& message, const FieldDescriptor& field) {
        // In a message with the fields "type" and "value", the name of the enum's constant picks
        // the range, so a value whose type ends with "hp" is treated as hit points are. If the
        // type is no enum, the name "value" itself counts.
        const FieldDescriptor* type =
            field.name() == "value" ? message.GetDescriptor()->FindFieldByName("type") : nullptr;
        const bool isNamed = type && type->cpp_type() == FieldDescriptor::CPPTYPE_ENUM;
        return isNamed ? message.GetReflection()->GetEnum(message, type)->name() : field.name();
    }

    // Answers false in every case, so that callers can log and refuse in one statement.
    static bool refuse(const Message& message, const char* what, int count) {
        engine::log("%s: %d %s are too many", message.GetTypeName().c_str(), count, what);
        return false;
    }

    int m_records = 0, m_mostRecords = kMostRecords, m_longestInner = kLongestInnerList;
    bool m_isReported = false;  // one line for a message
};

// Counts the entries of lists. A single record can come in many parts and is still one.
struct RecordCounter {
    int records = 0;
    bool hasPlayer = false;

    // Answers false where the bytes are damaged, which is for the parser to say.
    bool count(google::protobuf::io::CodedInputStream& input, const google::protobuf::Descriptor& type) {
        using google::protobuf::internal::WireFormatLite;
        hasPlayer |= type.name() == "PB_Player";
        // ReadTag gives zero at the end of the bytes or of the current inner message, which ends
        // the loop.
        while (const uint32_t tag = input.ReadTag()) {
            const FieldDescriptor* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
            if (!field || field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE ||
                WireFormatLite::GetTagWireType(tag) != WireFormatLite::WIRETYPE_LENGTH_DELIMITED) {
                // Unknown fields, plain values and whatever is not encoded as the type says are
                // stepped over uncounted.
                if (!WireFormatLite::SkipField(&input, tag)) return false;
                continue;
            }
            // Adds one for an entry of a list and none for a single record. Three entries with two
            // inner entries each make 3 + 6 = 9. Checker counts single records as well, so this
            // count is the milder one.
            records += field->is_repeated();
            int length = 0;
            if (!input.ReadVarintSizeAsInt(&length)) return false;
            // Confines the reading to the inner message and limits the nesting, so that deeply
            // nested bytes cannot exhaust the stack. The old limit has to be restored afterwards,
            // which also checks that the inner message was read to its end.
            const auto [limit, depthLeft] = input.IncrementRecursionDepthAndPushLimit(length);
            if (depthLeft < 0 || !count(input, *field->message_type())) return false;
            if (!input.DecrementRecursionDepthAndPopLimit(limit)) return false;
        }
        return true;
    }
};

}  // namespace

bool keepWithinBounds(Message& message) {
    return Checker().check(message, kLongestList);
}

bool canBeWithinBounds(const void* bytes, size_t length, const google::protobuf::Descriptor& type) {
    // An entry of a list takes at least two bytes, its tag and its length, so a message with no
    // more bytes than records allowed cannot have too many.
    if (length <= size_t(kMostRecords) || length > kLargestMessage) return true;  // nearly all; the parser's
    google::protobuf::io::CodedInputStream input(static_cast<const uint8_t*>(bytes), int(length));
    RecordCounter counter;
    // The result is ignored on purpose: damaged bytes are judged by what was counted up to the
    // damage, and if that is within bounds the parser gets to report them.
    counter.count(input, type);
    if (counter.records <= kMostRecords * (counter.hasPlayer ? kBelongings : 1)) return true;
    engine::log("%s: %d records are too many", type.full_name().c_str(), counter.records);
    return false;
}

// The same cut for a text outside of messages, with `what` naming it in the log. Control
// characters stay.
void cutAfterLetters(std::string& text, size_t longest, const char* what) {
    const size_t length = text.size() > longest ? lengthOf(text, longest) : text.size();
    if (length == text.size()) return;
    engine::log("%s has %zu bytes; what follows the first %zu letters is cut", what, text.size(), longest);
    text.resize(length);
}
