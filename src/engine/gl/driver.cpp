#include "driver.h"

#include <dlfcn.h>
#include <link.h>

#include <cstring>

void cr::gl::KeepDriver() {
#ifdef __GLIBC__
    dl_iterate_phdr(
        [](dl_phdr_info* library, size_t, void*) {
            if (std::strstr(library->dlpi_name, "_dri.so"))
                dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
            return 0;
        },
        nullptr);
#endif
}
