/*
 * Walks a message by protobuf reflection and sets its fields to random values, so it needs to know
 * none of the message types. Filling calls itself for nested messages and counts each one, and
 * that count together with the depth keeps the whole from growing without end. A second way in
 * changes a message that already has content, field by field. Both draw from one generator, so the
 * results follow from the seed and from the order of the calls.
 */
#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <limits>
#include <random>

#include "protobuf/Bounds.h"

// Fills messages with what a server might send: mostly small numbers, which name rows and things that exist,
// and now and then something that nobody expects. Some are as long as protobuf/Bounds.h lets them be.
class RandomMessage {
public:
    explicit RandomMessage(unsigned seed) : m_random(seed) {}

    // From 0 to limit - 1. The limit must be above 0, as it is the divisor.
    int below(int limit) { return int(m_random() % unsigned(limit)); }

    // Callers leave out the depth: at 0 the limits for the whole message are set anew, and nested
    // messages must be given a greater one to share them.
    void fill(google::protobuf::Message& message, int depth = 0) {
        using google::protobuf::FieldDescriptor;
        const auto* reflection = message.GetReflection();
        const auto* type = message.GetDescriptor();
        if (depth == 0) {
            // About one message in thirty is long; only in those do lists and texts grow.
            m_isLong = below(30) == 0;
            m_records = 0;
        }
        ++m_records;
        for (int i = 0; i < type->field_count(); i++) {
            const FieldDescriptor* field = type->field(i);
            // A list gets up to three entries, a single field is set seven times out of eight.
            int count = field->is_repeated() ? below(4) : below(8) > 0;
            if (field->is_repeated() && m_isLong && below(3) == 0)
                count = below(depth == 0 ? kLongestList : kLongestInnerList);
            // Ends the recursion, also for types that contain themselves. A message at depth 6 is
            // still added and counted but stays empty. The check comes last, so it overrides the
            // long lists too.
            if (depth > 5 || m_records > kMostRecords / 2) count = 0;
            for (int n = 0; n < count; n++)
                set(message, *reflection, field, depth);
        }
    }

    // Gives some of the fields that a message has other values, and leaves out others.
    void disturb(google::protobuf::Message& message) {
        m_isLong = false;
        m_records = 0;
        const auto* reflection = message.GetReflection();
        std::vector<const google::protobuf::FieldDescriptor*> fields;
        // Lists only fields that are set and lists that are not empty, so those that were absent
        // stay absent.
        reflection->ListFields(message, &fields);
        for (const auto* field : fields) {
            const int count = field->is_repeated() ? reflection->FieldSize(message, field) : 1;
            if (below(12) == 0) {
                reflection->ClearField(&message, field);
                // Depth 0 is that of the field's owner. A message set here is filled at depth 1,
                // so it does not draw anew whether it is long. A cleared list gets back one entry
                // at most.
                if (below(2) == 0) set(message, *reflection, field, 0);
            } else if (field->cpp_type() == google::protobuf::FieldDescriptor::CPPTYPE_MESSAGE) {
                for (int i = 0; i < count; i++)
                    disturb(field->is_repeated() ? *reflection->MutableRepeatedMessage(&message, field, i)
                                                 : *reflection->MutableMessage(&message, field));
            }
        }
    }

private:
    // Eight times out of twelve a number from 0 to 6, otherwise one of the extremes, -1 or
    // something below 100000.
    template <class Number>
    Number number() {
        switch (below(12)) {
            case 0:
                return std::numeric_limits<Number>::max();
            case 1:
                return std::numeric_limits<Number>::lowest();
            case 2:
                return Number(-1);
            case 3:
                return Number(below(100000));
            default:
                return Number(below(7));
        }
    }
    double fraction() {
        static const double odd[] = {1e30, -1e30, 0.5, std::numeric_limits<double>::infinity(),
                                     std::numeric_limits<double>::quiet_NaN()};
        return below(10) == 0 ? odd[below(5)] : below(7);
    }
    std::string text() {
        static const char* const texts[] = {"",
                                            "Ada",
                                            "%s%n%d",
                                            "{0}{",
                                            "../../a",
                                            "\xe6\xbd\xae\xe6\xb0\xb4",
                                            "1;2|3",
                                            "/proc/self/pagemap",
                                            "<a type=\"image\" imagename=\"/proc/self/pagemap\"></a>",
                                            "ql_resource/image/common/xingxing_big.png"};
        std::string words = texts[below(int(std::size(texts)))];
        // Keeps a message with many records from getting long texts as well, whose sizes would add
        // up.
        if (m_records > 100) return words;
        if (below(20) == 0) return std::string(5000, 'x');
        if (!m_isLong || below(10) > 0) return words;
        // Kept apart because words grows in the loop: adding words to itself would double it each
        // time instead of adding one more piece.
        const std::string one = words;
        for (int times = below(5000); times > 0; times--)
            words += one;
        return words;
    }

    // Gives a single field a value or adds one entry to a list; the caller decides how many.
    void set(google::protobuf::Message& message, const google::protobuf::Reflection& reflection,
             const google::protobuf::FieldDescriptor* field, int depth) {
        using google::protobuf::FieldDescriptor;
        const bool repeated = field->is_repeated();
#define SET(Type, value) \
    repeated ? reflection.Add##Type(&message, field, value) : reflection.Set##Type(&message, field, value)
        switch (field->cpp_type()) {
            case FieldDescriptor::CPPTYPE_INT32:
                SET(Int32, number<int32_t>());
                break;
            case FieldDescriptor::CPPTYPE_INT64:
                SET(Int64, number<int64_t>());
                break;
            case FieldDescriptor::CPPTYPE_FLOAT:
                SET(Float, float(fraction()));
                break;
            case FieldDescriptor::CPPTYPE_DOUBLE:
                SET(Double, fraction());
                break;
            case FieldDescriptor::CPPTYPE_BOOL:
                SET(Bool, below(2) == 1);
                break;
            case FieldDescriptor::CPPTYPE_STRING:
                SET(String, text());
                break;
            case FieldDescriptor::CPPTYPE_ENUM:
                // Drawn by position among the declared values, since their numbers may have gaps.
                SET(EnumValue, field->enum_type()->value(below(field->enum_type()->value_count()))->number());
                break;
            case FieldDescriptor::CPPTYPE_MESSAGE:
                fill(repeated ? *reflection.AddMessage(&message, field)
                              : *reflection.MutableMessage(&message, field),
                     depth + 1);
                break;
            default:
                ADD_FAILURE() << "no such field was there before: " << field->full_name();
        }
#undef SET
    }

    // The same seed gives the same messages, so a failure can be repeated.
    std::mt19937 m_random;
    bool m_isLong = false;
    // Messages begun since the last reset, nested ones included.
    int m_records = 0;
};
