/*
 * Stands in for the system's file and network calls and notes those that may hold up a frame. Each
 * wrapper finds the real function, asks touches() or speaks() whether the call counts, and then
 * passes it on unchanged, whatever the answer. Files count when they lie in a watched folder,
 * connections when their descriptor blocks. The lines gather in g_waits until takeFrameWaits()
 * empties it; watchFrames() has to come first, since it creates both the folders and that set.
 */
#include "sample/play/FrameGuard.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdarg>
#include <cstdio>
#include <set>

#include "engine/Director.h"
#include "systems/Procedures.h"

namespace {

std::vector<std::string>* g_folders = nullptr;  // null: nobody watches
// A set, so the same call on the same file gives one line however often it happens between two
// takings.
std::set<std::string>* g_waits = nullptr;
// Belongs to each thread by itself: only the one that called watchFrames() is watched, and other
// threads may wait as they like.
thread_local bool t_isWatched = false;

// The flag is asked first. The wrappers run for the whole process, also before watchFrames() and
// on other threads, and there neither the Director nor the null pointers above may be touched.
bool isWatching() {
    return t_isWatched && engine::Director::get().isInFrame() && GetRunningProcedure() > Procedure::Logo;
}

// Must only be called while isWatching() holds, because it leaves the flag raised at the end.
void note(const char* call, const std::string& what) {
    t_isWatched = false;  // what happens here does not count
    g_waits->insert("    " + std::string(call) + " " + what + "\n");
    t_isWatched = true;
}

// An engineer's log file holds each line at once, whatever it costs: the next one may be a crash.
bool isLogFile(const std::string& path) {
    return path.size() > 3 && path.compare(path.size() - 3, 3, ".lc") == 0;
}

// Compares the path as text, just as the caller wrote it, and notes a call once even if several
// folders fit. The slash that ends a folder keeps "/data/save/" from matching "/data/saves/x".
void touches(const char* call, const char* path) {
    if (!path || !isWatching() || isLogFile(path)) return;
    for (const std::string& folder : *g_folders)
        if (std::string(path).rfind(folder, 0) == 0) return note(call, path);
}

// An open file no longer tells its name, so the link that Linux keeps for each descriptor is read.
// A socket or pipe leads to something that is no path in a folder, and for -1 there is no link;
// neither is noted.
void touches(const char* call, int descriptor) {
    if (!isWatching()) return;
    char path[4096] = {};
    const std::string link = "/proc/self/fd/" + std::to_string(descriptor);
    // readlink writes no final zero. The cleared array, of which the last byte is held back,
    // supplies it.
    if (readlink(link.c_str(), path, sizeof path - 1) > 0) touches(call, path);
}

// A descriptor with O_NONBLOCK returns at once instead of waiting. Should fcntl fail, its -1 has
// that bit set too, and nothing is noted.
void speaks(const char* call, int descriptor) {
    if (isWatching() && !(fcntl(descriptor, F_GETFL) & O_NONBLOCK)) note(call, "on a connection that waits");
}

// The system's own.
template <class Function>
Function* real(const char* name) {
    // RTLD_NEXT searches behind this program's own definition; a plain lookup by name would find
    // the wrapper again, which would then call itself without end.
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

}  // namespace

// The flag goes up last, because from then on the wrappers use both pointers.
void watchFrames(const std::vector<std::string>& folders) {
    g_folders = new std::vector<std::string>(folders);
    g_waits = new std::set<std::string>;
    t_isWatched = true;
}

std::string takeFrameWaits() {
    std::string lines;
    for (const std::string& line : *g_waits)
        lines += line;
    g_waits->clear();
    return lines;
}

// These take the place of the system's calls in the whole program, its libraries included.
#define REAL(name) static auto* const call = real<decltype(name)>(#name)

extern "C" {

// The real function is looked up at the first call and kept. The parameter has to be called path,
// since the body uses that name; rename therefore reports only the old name. In WATCH_OPEN further
// down, the mode is fetched only if the flags ask for one, because otherwise the caller passed
// none and reading it would be undefined.
#define WATCH_PATH(result, name, parameters, arguments) \
    result name parameters {                            \
        REAL(name);                                     \
        touches(#name, path);                           \
        return call arguments;                          \
    }
WATCH_PATH(FILE*, fopen, (const char* path, const char* mode), (path, mode))
WATCH_PATH(FILE*, fopen64, (const char* path, const char* mode), (path, mode))
WATCH_PATH(int, stat, (const char* path, struct stat* status) noexcept, (path, status))
WATCH_PATH(int, lstat, (const char* path, struct stat* status) noexcept, (path, status))
WATCH_PATH(int, access, (const char* path, int mode) noexcept, (path, mode))
WATCH_PATH(int, mkdir, (const char* path, mode_t mode) noexcept, (path, mode))
WATCH_PATH(int, unlink, (const char* path) noexcept, (path))
WATCH_PATH(int, remove, (const char* path) noexcept, (path))
WATCH_PATH(int, truncate, (const char* path, off_t length) noexcept, (path, length))
WATCH_PATH(int, rename, (const char* path, const char* to) noexcept, (path, to))

#define WATCH_OPEN(name, parameters, ...)                                               \
    int name parameters {                                                               \
        REAL(name);                                                                     \
        va_list rest;                                                                   \
        va_start(rest, flags);                                                          \
        const mode_t mode = flags & (O_CREAT | __O_TMPFILE) ? va_arg(rest, mode_t) : 0; \
        va_end(rest);                                                                   \
        touches(#name, path);                                                           \
        return call(__VA_ARGS__, mode);                                                 \
    }
WATCH_OPEN(open, (const char* path, int flags, ...), path, flags)
WATCH_OPEN(open64, (const char* path, int flags, ...), path, flags)
WATCH_OPEN(openat, (int folder, const char* path, int flags, ...), folder, path, flags)
WATCH_OPEN(openat64, (int folder, const char* path, int flags, ...), folder, path, flags)

#define WATCH_FILE(result, name, parameters, descriptor, arguments) \
    result name parameters {                                        \
        REAL(name);                                                 \
        touches(#name, descriptor);                                 \
        return call arguments;                                      \
    }
WATCH_FILE(size_t, fread, (void* bytes, size_t size, size_t count, FILE* file), fileno(file),
           (bytes, size, count, file))
WATCH_FILE(size_t, fwrite, (const void* bytes, size_t size, size_t count, FILE* file), fileno(file),
           (bytes, size, count, file))
WATCH_FILE(int, fflush, (FILE * file), file ? fileno(file) : -1, (file))
WATCH_FILE(ssize_t, read, (int file, void* bytes, size_t count), file, (file, bytes, count))
WATCH_FILE(ssize_t, write, (int file, const void* bytes, size_t count), file, (file, bytes, count))
WATCH_FILE(int, fsync, (int file), file, (file))

#define WATCH_SOCKET(result, name, parameters, arguments) \
    result name parameters {                              \
        REAL(name);                                       \
        speaks(#name, socket);                            \
        return call arguments;                            \
    }
WATCH_SOCKET(int, connect, (int socket, const sockaddr* address, socklen_t length), (socket, address, length))
WATCH_SOCKET(ssize_t, send, (int socket, const void* bytes, size_t count, int flags),
             (socket, bytes, count, flags))
WATCH_SOCKET(ssize_t, recv, (int socket, void* bytes, size_t count, int flags), (socket, bytes, count, flags))

int getaddrinfo(const char* host, const char* service, const addrinfo* wanted, addrinfo** found) {
    // There is no descriptor to ask about blocking here, so a lookup of a name counts whenever a
    // frame is being made.
    REAL(getaddrinfo);
    if (isWatching()) note("getaddrinfo", host ? host : "");
    return call(host, service, wanted, found);
}

// With 0 milliseconds poll only looks and returns. A negative time waits without limit and is
// noted like the others, as "for -1 ms".
int poll(pollfd* files, nfds_t count, int milliseconds) {
    REAL(poll);
    if (milliseconds != 0 && isWatching()) note("poll", "for " + std::to_string(milliseconds) + " ms");
    return call(files, count, milliseconds);
}

}  // extern "C"
