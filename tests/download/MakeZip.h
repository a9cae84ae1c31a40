#pragma once

#include <minizip/zip.h>

#include <string>
#include <utility>
#include <vector>

#include "engine/Files.h"
#include "tests/TestPaths.h"

// The bytes of an archive with these names and contents, in this order, uncompressed, so that tests can find
// and damage a content. A name that ends with "/" is a folder.
inline std::string makeZip(const std::vector<std::pair<std::string, std::string>>& entries) {
    std::string path = std::string(testpaths::kOutput) + "/made.zip";
    path += testing::UnitTest::GetInstance()->current_test_info()->name();
    zipFile zip = zipOpen(path.c_str(), APPEND_STATUS_CREATE);
    for (auto& [name, content] : entries) {
        zip_fileinfo info = {};
        zipOpenNewFileInZip(zip, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, 0, 0);
        zipWriteInFileInZip(zip, content.data(), content.size());
        zipCloseFileInZip(zip);
    }
    zipClose(zip, nullptr);
    engine::Files::get().alsoReadFrom(testpaths::kOutput);
    return engine::Files::get().read(path).value();
}
