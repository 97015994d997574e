#include <cstdio>

#include "engine/pack_tree.h"

int main(int count, char** words) {
    if (count != 3) {
        std::fprintf(stderr, "usage: packer ASSETS OUT\nWrites the packs of an asset tree into a folder.\n");
        return 2;
    }
    return cr::PackTree(words[1], words[2]) ? 0 : 1;
}
