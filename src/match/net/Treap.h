#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/base/Random.h"
#include "match/net/Pool.h"

namespace Stratolance::Match {

/// A search tree, balanced by random priorities. Nodes with the same key are ordered from newest to oldest.
template <class T>
class Treap {
public:
    struct Node {
        int32_t key = 0;
        uint32_t priority = 0;  // children never have a smaller one
        Node* parent = nullptr;
        Node* left = nullptr;
        Node* right = nullptr;
        T data{};

        Node* GetFirstChild() {
            Node* node = this;
            while (node->left) node = node->left;
            return node;
        }
        Node* GetLastChild() {
            Node* node = this;
            while (node->right) node = node->right;
            return node;
        }
        /// Returns the nearest ancestor that comes before this node. Null if there is none.
        Node* GetLeftParent() {
            Node* node = this;
            while (node->parent && node->parent->left == node) node = node->parent;
            return node->parent;
        }
        /// Returns the nearest ancestor that comes after this node. Null if there is none.
        Node* GetRightParent() {
            Node* node = this;
            while (node->parent && node->parent->right == node) node = node->parent;
            return node->parent;
        }
        Node* GetNext() { return right ? right->GetFirstChild() : GetRightParent(); }
        Node* GetPrevious() { return left ? left->GetLastChild() : GetLeftParent(); }
        int GetSize() const { return 1 + (left ? left->GetSize() : 0) + (right ? right->GetSize() : 0); }
    };

    Treap() : pool(Pool<Node>::OfWorld()) {}
    ~Treap() { Clear(); }
    Treap(const Treap&) = delete;
    Treap& operator=(const Treap&) = delete;

    void Add(int32_t key, T data) {
        Node* node = pool->Get();
        node->key = key;
        node->priority = random.Next();
        node->parent = node->left = node->right = nullptr;
        node->data = std::move(data);
        auto [before, after] = Split(root, key);
        root = Merge(Merge(before, node), after);
    }
    int GetSize() const { return root ? root->GetSize() : 0; }
    /// Returns the first node with a greater key. Null if there is none.
    Node* GetFirstAfter(int64_t key) const {
        Node* found = nullptr;
        for (Node* node = root; node;) {
            if (node->key > key) found = node;
            node = node->key > key ? node->left : node->right;
        }
        return found;
    }
    /// Returns the last node with a smaller key. Null if there is none.
    Node* GetLastBefore(int64_t key) const {
        Node* found = nullptr;
        for (Node* node = root; node;) {
            if (node->key < key) found = node;
            node = node->key < key ? node->right : node->left;
        }
        return found;
    }
    void Clear() { Dispose(std::exchange(root, nullptr)); }
    /// Removes the nodes with a <= key < b.
    void RemoveRange(int32_t a, int32_t b) {
        auto [before, rest] = Split(root, a);
        auto [removed, after] = Split(rest, b);
        root = Merge(before, after);
        Dispose(removed);
    }
    /// Number of nodes removed so far. If it changes during a loop over the nodes, the current node may be gone.
    uint32_t Removals() const { return removals; }

private:
    /// Splits a tree into the nodes with smaller keys and the remaining nodes.
    static std::pair<Node*, Node*> Split(Node* node, int32_t key) {
        if (!node) return {};
        node->parent = nullptr;
        if (node->key < key) {
            auto [lhs, rhs] = Split(node->right, key);
            SetChild(node, node->right, lhs);
            return {node, rhs};
        }
        auto [lhs, rhs] = Split(node->left, key);
        SetChild(node, node->left, rhs);
        return {lhs, node};
    }
    static Node* Merge(Node* lhs, Node* rhs) {
        if (!lhs || !rhs) return lhs ? lhs : rhs;
        if (lhs->priority < rhs->priority) {
            SetChild(lhs, lhs->right, Merge(lhs->right, rhs));
            return lhs;
        }
        SetChild(rhs, rhs->left, Merge(lhs, rhs->left));
        return rhs;
    }
    static void SetChild(Node* parent, Node*& place, Node* child) {
        place = child;
        if (child) child->parent = parent;
    }
    void Dispose(Node* node) {
        if (!node) return;
        ++removals;
        Node* left = node->left;
        Node* right = node->right;
        if constexpr (!std::is_trivially_destructible_v<T>) node->data = T{};
        pool->Return(node);
        Dispose(left);
        Dispose(right);
    }

    std::shared_ptr<Pool<Node>> pool;
    Engine::Random random;
    Node* root = nullptr;
    uint32_t removals = 0;
};

}  // namespace Stratolance::Match
