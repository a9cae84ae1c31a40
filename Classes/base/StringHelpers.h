#pragma once

#include <list>
#include <string>
#include <vector>

// Numbers to and from text. Reading takes the number at the start of the text, leading blanks skipped, and
// gives 0 when there is none; a number too large for its type becomes the type's limit.
namespace utility {

int to_int(const std::string& text);
long long to_longlong(const std::string& text);
float to_float(const std::string& text);

std::string to_string(bool value);  // "1" or "0"
std::string to_string(int value);
std::string to_string(unsigned int value);
std::string to_string(long value);
std::string to_string(unsigned long value);
std::string to_string(long long value);
std::string to_string(unsigned long long value);
std::string to_string(double value);  // at most six digits, no trailing zeros
std::string to_string(const char* value);
std::string to_string(const std::string& value);

}  // namespace utility

// The text's UTF-8 characters one by one. Stops at the first broken one.
std::list<std::string> parser_utf8_string(const std::string& text);

// Cuts the text at every separator, empty pieces included. What follows the last separator is left out:
// "1;2;3;" gives three pieces, "1;2;3" gives two, a text without separator gives itself.
std::vector<std::string> parser_string_string(const std::string& text, char separator);

// Unlike the above it keeps a last piece that is not empty: "1,2,3" and "1,2,3," give three numbers. An empty
// piece in the middle gives 0.
std::vector<int> parser_string_int(const std::string& text, char separator);

// "http://host:port". A host that brings its own scheme ("https://login.example") keeps it.
std::string serverAddress(const std::string& host, const std::string& port);

// Compares versions such as "1.0.10" number by number: 1 when a is newer, -1 when b is, 0 when they are the
// same. Missing numbers count as 0, those behind the tenth do not count.
int VersionChecker(const std::string& a, const std::string& b);

// Agreed with callers elsewhere

int StringToInt(const std::string& text);
// As parser_string_string with ';', the second one as numbers.
std::vector<std::string> Get_map_id_from_string_to_string(const std::string& text);
std::vector<int> Get_map_id_from_string(const std::string& text);
