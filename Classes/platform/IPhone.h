#pragma once

#include <string>
#include <variant>
#include <vector>

// The far end of the bridge: whoever answers the calls of Platform. Methods have the names that the phone's
// Java side gives them; their values are numbers, switches and texts in UTF-8.
class IPhone {
public:
    using Value = std::variant<int, bool, std::string>;
    using Values = std::vector<Value>;

    virtual ~IPhone() = default;
    virtual void call(const char* method, const Values& values) = 0;
    virtual std::string askText(const char* method) = 0;
};
