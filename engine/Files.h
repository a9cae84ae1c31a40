#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

class Stock;

// All reading of resources goes through here, whoever has named them: a table, a layout, a server or another
// player. A relative name is looked for in the search paths, in their order, then in the package root. A full
// path is taken as it stands if it lies in one of these folders, in the writable one or in one of
// alsoReadFrom. There is no file for any other name, nor for one with "..": see isSafeName.
//
// Works before any view exists and from any thread. Reads that fail answer nothing and do not log: the caller
// knows how bad it is.
class Files {
public:
    static Files& get();

    // The folder of the installed resources (read-only) and the folder the program may write to. Both are
    // set by the program before anything is read, and end with "/".
    void setPackageRoot(const std::string& folder);
    const std::string& packageRoot() const { return m_packageRoot; }
    void setWritablePath(const std::string& folder);
    const std::string& writablePath() const { return m_writablePath; }

    // Folders that hide packaged files of the same name, first one first.
    void setSearchPaths(const std::vector<std::string>& folders);
    // One more folder whose files are read by their full paths: the system's fonts, what a tool works on.
    void alsoReadFrom(const std::string& folder);

    // Has a worker find out what a player's frames need to know, so that they never wait for the disk: which
    // files there are, how large the pictures are, and what stands in every file that is no picture, sound or
    // film. Until it is ready reading is as slow as the disk. Files that change later are not noticed: after
    // an update this is called again, and the old ones hold until it is ready.
    void gather();
    bool isGathering() const { return m_gathering > 0; }

    // Empty when there is no such file. Results are remembered until purgeResolvedPaths().
    std::string fullPath(const std::string& name);
    void purgeResolvedPaths();  // and what was gathered is forgotten
    // Changes whenever names may lead to other files than before: for whoever keeps what he found.
    unsigned generation() const { return m_generation; }

    // For a file that names another: that one's name if it lies in the same folder, otherwise as it stands,
    // from the resource root. After an update the two may come from different search paths.
    std::string beside(const std::string& file, const std::string& other);

    bool exists(const std::string& name);
    // Nothing for files that are larger than anything a game reads in one piece.
    std::optional<std::string> read(const std::string& name);
    // The same without a copy of what lies in memory anyway; null when it cannot be read.
    std::shared_ptr<const std::string> share(const std::string& name);
    // Of a picture; nothing when the file is none, or damaged.
    Size pictureSize(const std::string& name);

    // Replaces the file in one step: a crash leaves the old content or the new one. Takes a full path.
    static bool write(const std::string& path, const std::string& content);
    // The same on a worker, so that no frame waits for the disk: for small files that change in the middle of
    // the game. read() knows the new content at once; a failure is logged.
    static void writeLater(const std::string& path, const std::string& content);
    // For everything else that changes files: done on the same worker, in the order of the calls.
    static void doLater(std::function<void()> work);
    static void finishWriting();  // returns when all of that is on the disk
    static bool makeFolder(const std::string& path);
    static bool removeTree(const std::string& path);

    // True for a name that stays inside the resource folders: relative, no "..", no backslash, no scheme.
    static bool isSafeName(const std::string& name);

private:
    std::shared_ptr<const Stock> stock() const;
    bool isOurs(const std::string& name) const;  // under the lock
    void forget();                               // everything that was found, under the lock

    std::string m_packageRoot;
    std::string m_writablePath;
    std::vector<std::string> m_searchPaths;
    std::set<std::string> m_otherFolders;
    std::atomic<unsigned> m_generation{0};
    std::shared_ptr<const Stock> m_stock;
    std::atomic<int> m_gathering{0};
};

}  // namespace engine
