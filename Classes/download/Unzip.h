#pragma once

#include <functional>
#include <string>

namespace ferrow {

// An archive that unpacks to more than this is taken for damaged or hostile.
struct UnzipLimits {
    long long bytes = 4LL * 1024 * 1024 * 1024;
    long long entries = 200000;
};

// Brings the files of an update archive into documentDir + "download/", all of them or none: they are
// unpacked beside it and move to their places when the last one is complete. Answers 0 or what failed:
//   -1 no archive, -2 no list of contents, -3 an entry cannot be read, -4 a folder cannot be made,
//   -5 a file cannot be opened in the archive, -6 its name leads out of the folder or into one that does not
//   exist, or it cannot be made, -7 it cannot be written, -8 its content is damaged, -9 the list of contents
//   is damaged, -10 too large, -11 the files cannot move to their places, -12 stopped.
int UnzipDownloadedZip(const std::string& archive, const std::string& documentDir,
                       const std::function<bool()>& isStopped, const UnzipLimits& limits = {});

}  // namespace ferrow
