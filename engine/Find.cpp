/*
 * Searches node trees by recursion, each node before its children, and stops at the first match; a
 * null root gives nothing.
 */
#include "engine/Find.h"

namespace engine {

Node* findNode(Node* root, const std::string& name) {
    if (!root || name.empty()) return nullptr;
    if (root->getName() == name) return root;
    for (const Ref<Node>& child : root->getChildren())
        if (Node* found = findNode(child, name)) return found;
    return nullptr;
}

Node* findNodeByTag(Node* root, int tag) {
    if (!root) return nullptr;
    if (root->getTag() == tag) return root;
    for (const Ref<Node>& child : root->getChildren())
        if (Node* found = findNodeByTag(child, tag)) return found;
    return nullptr;
}

void removeByName(Node* root, const std::string& name) {
    if (!root) return;
    // Begins with the children: the root stays even if it bears the name.
    for (const Ref<Node>& child : root->getChildren()) {
        if (Node* found = findNode(child, name)) {
            found->removeFromParent();
            // The removal may have changed the list that this loop walks.
            return;
        }
    }
}

}  // namespace engine
