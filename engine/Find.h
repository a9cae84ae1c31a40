#pragma once

#include <string>

#include "engine/Log.h"
#include "engine/Node.h"

namespace engine {

// The first node of that name in a whole tree, the start itself included: depth first, in tree order. Every
// character counts, "/" and blanks too. Null when there is none.
Node* findNode(Node* root, const std::string& name);
Node* findNodeByTag(Node* root, int tag);

// The same for a certain kind of node: find<Button>(root, "ok"). A node of that name but another kind is
// null.
template <class T = Node>
T* find(Node* root, const std::string& name) {
    return dynamic_cast<T*>(findNode(root, name));
}

// For nodes that must be there: a missing one is named in the log.
template <class T = Node>
T* need(Node* root, const std::string& name) {
    T* node = find<T>(root, name);
    if (!node)
        log("%s: no such %s below \"%s\"", name.c_str(), findNode(root, name) ? "kind of node" : "node",
            root ? root->getName().c_str() : "nothing");
    return node;
}

// Removes the first node of that name anywhere below the root.
void removeByName(Node* root, const std::string& name);

}  // namespace engine
