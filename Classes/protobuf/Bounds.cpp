#include "protobuf/Bounds.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include "engine/Log.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

namespace {

constexpr int64_t kLowestCode = -1000;

struct Range {
    int64_t lowest = std::numeric_limits<int64_t>::min();
    int64_t highest = std::numeric_limits<int64_t>::max();
};

bool endsWith(const std::string& name, std::initializer_list<std::string_view> ends) {
    return std::any_of(ends.begin(), ends.end(), [&name](std::string_view end) {
        return name.size() >= end.size() &&
               std::equal(end.begin(), end.end(), name.end() - std::ptrdiff_t(end.size()),
                          [](char a, char b) { return a == std::tolower(b); });
    });
}

// `name` says what the number means: the field's, or that of the property whose value it is.
Range rangeOf(const std::string& name, bool isLong) {
    if (endsWith(name, {"id", "identification", "hero", "equipment"})) return {};  // ids
    if (endsWith(name, {"starlevel", "starlv", "star"})) return {kLowestCode, kMostStars};
    if (endsWith(name, {"level", "lv"})) return {kLowestCode, kHighestLevel};
    return isLong ? Range{-kLargestLongAmount, kLargestLongAmount} : Range{-kLargestAmount, kLargestAmount};
}

class Checker {
public:
    bool check(Message& message, int longest) {
        if (message.GetDescriptor()->name() == "PB_Player") {
            longest = kLongestList * kBelongings;
            m_mostRecords = kMostRecords * kBelongings;
        }
        if (++m_records > m_mostRecords) return refuse(message, "records", m_records);
        const Reflection& reflection = *message.GetReflection();
        std::vector<const FieldDescriptor*> fields;
        reflection.ListFields(message, &fields);
        for (const FieldDescriptor* field : fields) {
            if (!field->is_repeated()) {
                if (!checkField(message, reflection, *field, longest)) return false;
                continue;
            }
            const int count = reflection.FieldSize(message, field);
            if (count > longest) return refuse(message, field->name().c_str(), count);
            if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) continue;
            for (int i = 0; i < count; ++i)
                if (!check(*reflection.MutableRepeatedMessage(&message, field, i), kLongestInnerList))
                    return false;
        }
        return true;
    }

private:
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
            default:
                break;
        }
        return true;
    }

    template <class Number>  // the widest of its kind
    Number within(const Message& message, const FieldDescriptor& field, Number value) {
        if (value >= kLowestCode && value <= Number(kMostStars)) return value;  // nearly all
        const std::string& name = meaningOf(message, field);
        const Range range = rangeOf(name, field.cpp_type() == FieldDescriptor::CPPTYPE_INT64);
        const bool isNumber = value == value;
        const Number kept = isNumber ? std::clamp(value, Number(range.lowest), Number(range.highest)) : 0;
        if (kept != value && !m_isReported) {
            m_isReported = true;
            engine::log("%s: %s has an absurd value, %s; it counts as %s", message.GetTypeName().c_str(),
                        name.c_str(), std::to_string(value).c_str(), std::to_string(kept).c_str());
        }
        return kept;
    }

    // A property says by its type what its value is.
    static const std::string& meaningOf(const Message& message, const FieldDescriptor& field) {
        const FieldDescriptor* type =
            field.name() == "value" ? message.GetDescriptor()->FindFieldByName("type") : nullptr;
        const bool isNamed = type && type->cpp_type() == FieldDescriptor::CPPTYPE_ENUM;
        return isNamed ? message.GetReflection()->GetEnum(message, type)->name() : field.name();
    }

    static bool refuse(const Message& message, const char* what, int count) {
        engine::log("%s: %d %s are too many", message.GetTypeName().c_str(), count, what);
        return false;
    }

    int m_records = 0, m_mostRecords = kMostRecords;
    bool m_isReported = false;  // one line for a message
};

}  // namespace

bool keepWithinBounds(Message& message) {
    return Checker().check(message, kLongestList);
}
