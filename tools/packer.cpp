/*
 * Passes the asset tree and output folder to Publish and turns its result into the exit code; 2
 * means wrong usage.
 */
#include <cstdio>

#include "boot/publish.h"

int main(int count, char** words) {
    if (count != 3) {
        std::fprintf(stderr,
                     "usage: packer ASSETS OUT\n"
                     "Makes the packs of an asset tree: OUT/packaged comes with the application, OUT/release is for a "
                     "content server.\n");
        return 2;
    }
    return cr::Publish(words[1], words[2]) ? 0 : 1;
}
