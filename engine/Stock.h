#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Geometry.h"

namespace engine {

// What is known of all files in the resource folders without looking at the disk: where they are, how large
// pictures are, and what stands in every file that is no picture, sound or film. Contents are packed. Never
// changes once it is made: any thread may ask.
class Stock {
public:
    using Content = std::shared_ptr<const std::string>;
    struct File {
        size_t folder = 0;  // of those it was looked for in
        int64_t size = 0;
        int64_t changed = 0;
        Size picture;
        Content content;  // null: it has to be read from the disk
        bool isPacked = false;
    };

    // Reads the folders, of which the first one that has a file counts, but nothing in `leftOut`. Files that
    // are the same as in an earlier stock are not read again. All folders end with "/".
    Stock(std::vector<std::string> folders, const std::string& leftOut, const Stock* earlier);

    // By a relative name, or a full path within one of the folders.
    const File* find(const std::string& name) const;
    std::string path(const std::string& relativeName, const File& file) const;

    static Content unpack(const File& file);  // null when it has to be read from the disk

private:
    void add(size_t folder, const std::string& name, const Stock* earlier);

    const std::vector<std::string> m_folders;
    std::unordered_map<std::string, File> m_files;  // by relative names
};

}  // namespace engine
