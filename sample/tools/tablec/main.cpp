#include <cstdio>
#include <cstring>

#include "Compiler.h"

// tablec --out FOLDER [--without TABLE] SOURCE...: makes all tables of a package from their compact sources,
// but not the one that somebody else makes. Paths in the sources count from the current folder.
int main(int argc, char** argv) {
    std::string folder, without;
    int next = 1;
    for (; next + 1 < argc && argv[next][0] == '-'; next += 2) {
        if (strcmp(argv[next], "--out") == 0) folder = argv[next + 1];
        if (strcmp(argv[next], "--without") == 0) without = argv[next + 1];
    }
    if (folder.empty() || next >= argc) {
        fprintf(stderr, "usage: tablec --out FOLDER [--without TABLE] SOURCE...\n");
        return 2;
    }
    tablec::Compiler compiler;
    if (!compiler.run({argv + next, argv + argc})) {
        for (const std::string& fault : compiler.faults())
            fprintf(stderr, "%s\n", fault.c_str());
        return 1;
    }
    if (compiler.write(folder, without)) return 0;
    fprintf(stderr, "tablec: can't write below %s\n", folder.c_str());
    return 1;
}
