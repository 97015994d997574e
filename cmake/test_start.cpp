// Part of every test program: however it is started, it needs no screen and no sound device, and asks no proxy.
#include <cstdlib>

[[gnu::constructor]] static void PrepareTests() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    for (const char* name :
         {"http_proxy", "https_proxy", "HTTPS_PROXY", "all_proxy", "ALL_PROXY", "no_proxy", "NO_PROXY"})
        unsetenv(name);
}
