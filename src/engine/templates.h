#pragma once
#include <memory>
#include <string>

namespace cr {

class Assets;
class Node;

/// Reads view templates into nodes below Engine::GetPrototypes(). Assets keeps them.
class Templates {
public:
    explicit Templates(Assets& assets);
    ~Templates();
    Node* Read(const std::string& path);  ///< "prefab/ui/card"; none after a fault of the whole file

private:
    struct State;
    std::unique_ptr<State> mState;
};

size_t CountNodes(const Node* n);  ///< with those below it

}  // namespace cr
