#include <cstdio>
#include <cstring>

#include "engine/Files.h"
#include "tables/TableCheck.h"

// tablecheck FOLDER: says what is wrong with the tables of the package in FOLDER, and fails if anything is.
// tablecheck --headers FOLDER: writes the titles of all columns into the table files; missing files are made.
int main(int argc, char** argv) {
    bool headers = argc == 3 && strcmp(argv[1], "--headers") == 0;
    if (argc != 2 && !headers) {
        fprintf(stderr, "usage: tablecheck [--headers] FOLDER\nFOLDER holds \"ql_resource\".\n");
        return 2;
    }
    const std::string folder = std::string(argv[argc - 1]) + "/";
    engine::Files::get().setPackageRoot(folder);
    TableCheck check(folder);
    if (headers) {
        if (check.writeHeaders()) return 0;
        fprintf(stderr, "tablecheck: can't write below %s\n", folder.c_str());
        return 1;
    }
    const std::vector<std::string>& faults = check.run();
    for (const std::string& fault : faults)
        printf("%s\n", fault.c_str());
    return faults.empty() ? 0 : 1;
}
