#include "engine/store.h"
namespace cr {
Store::Store(std::string file) : mFile(std::move(file)) {}
void Store::Save() {}
}  // namespace cr
