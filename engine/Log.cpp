/*
 * Formats a message into one line, writes it to the error output and passes it to an optional
 * listener. One mutex guards both the output and the listener.
 */
#include "engine/Log.h"

#include <SDL.h>

#include <cstdarg>
#include <mutex>

namespace engine {

namespace {

// Never destroyed: other objects may log while the program ends.
std::mutex& lock() {
    static auto* mutex = new std::mutex;
    return *mutex;
}

std::function<void(const std::string&)>& sink() {
    static auto* function = new std::function<void(const std::string&)>;
    return *function;
}

}  // namespace

void log(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    // The measuring call uses up `arguments`; the second pass needs its own copy.
    va_list again;
    va_copy(again, arguments);
    int length = std::vsnprintf(nullptr, 0, format, arguments);
    va_end(arguments);
    std::string line(length > 0 ? size_t(length) : 0, '\0');
    if (length > 0) std::vsnprintf(line.data(), line.size() + 1, format, again);
    va_end(again);
    while (!line.empty() && line.back() == '\n')
        line.pop_back();

    std::function<void(const std::string&)> listener;
    {
        std::lock_guard<std::mutex> guard(lock());
        std::fprintf(stderr, "%s\n", line.c_str());
        // Phones throw the error output away.
        if (SDL_GetPlatform() == std::string_view("Android")) SDL_Log("%s", line.c_str());
        // Copied here and called after the lock is released: the mutex is not recursive, so a
        // listener that logs or calls setLogSink() would otherwise block itself.
        listener = sink();
    }
    if (listener) listener(line);
}

void setLogSink(std::function<void(const std::string& line)> listener) {
    std::lock_guard<std::mutex> guard(lock());
    sink() = std::move(listener);
}

}  // namespace engine
