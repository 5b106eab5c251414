#pragma once

#include <algorithm>

#include "match/net/Treap.h"

namespace Stratolance::Match {

/// Values by tick: inputs, states to show later, actions to run. If several points have the same tick, GetRange lists
/// the newest first, while Lerp and Simulate use the oldest. Allocates nothing once it has reached its usual size.
template <class T>
class Timeline {
    using Node = typename Treap<T>::Node;

public:
    /// A value and its tick. Valid until the point is removed.
    struct Point {
        int32_t tick;
        const T& data;
    };

    /// Points for a range-based for loop. During the loop, points may be added but not removed.
    class Range {
    public:
        class Iterator {
        public:
            Iterator(Node* node, int32_t end) : node(node), end(end) {}
            Point operator*() const { return {node->key, node->data}; }
            Iterator& operator++() {
                node = node->GetNext();
                return *this;
            }
            bool operator==(std::default_sentinel_t) const { return !node || node->key >= end; }

        private:
            Node* node;
            int32_t end;
        };

        Iterator begin() const { return {treap.GetFirstAfter(int64_t(t0) - 1), t1}; }
        std::default_sentinel_t end() const { return {}; }

    private:
        friend class Timeline;
        Range(const Treap<T>& treap, int32_t t0, int32_t t1) : treap(treap), t0(t0), t1(t1) {}
        const Treap<T>& treap;
        int32_t t0, t1;
    };

    /// Adds a point. Earlier points at the same tick are kept.
    void Add(int32_t t, T data) { treap.Add(t, std::move(data)); }
    /// Returns the number of points. Takes linear time.
    int GetSize() const { return treap.GetSize(); }
    /// Returns the points with t0 <= tick < t1.
    Range GetRange(int32_t t0, int32_t t1) const { return {treap, t0, t1}; }
    void Clear() { treap.Clear(); }
    void RemoveBefore(int32_t t) { treap.RemoveRange(INT32_MIN, t); }
    /// Removes the points that have no effect at tick t or later. Keeps the last point before t, whose value may still
    /// apply.
    void Prune(int32_t t) {
        if (Node* node = treap.GetLastBefore(t)) RemoveBefore(node->key);
    }

    /// Calls callback(a, b, factor) once with the two points around t; factor is the position of t between them, from 0
    /// to 1. After the newest point, passes the last two points and a factor of 1 or more. Does nothing if t is before
    /// the first point.
    template <class Callback>
    void Lerp(float t, Callback&& callback) const {
        Node* a = treap.GetLastBefore(Engine::Saturate<int64_t>(double(t)) + 1);
        if (!a) return;
        Node* b = a->GetNext();
        if (!b) {
            b = a;
            if (Node* previous = a->GetPrevious()) a = previous;
        }
        Lerp(t, Point{a->key, a->data}, Point{b->key, b->data}, callback);
    }
    template <class Callback>
    static void Lerp(float t, Point a, Point b, Callback&& callback) {
        callback(a, b, a.tick == b.tick ? 1 : (t - float(a.tick)) / float(int64_t(b.tick) - a.tick));
    }

    /// Calls callback(tick, data) for every tick with t0 <= tick < t1, with the value that applies at that tick. The
    /// callback may change the timeline.
    template <class Callback>
    void Simulate(int32_t t0, int32_t t1, Callback&& callback) const {
        Node* node = treap.GetLastBefore(t0);
        if (!node) node = treap.GetFirstAfter(int64_t(t0) - 1);
        while (node && node->key < t1) {
            Node* next = node->GetNext();
            const int32_t end = next ? std::min(next->key, t1) : t1;
            for (int32_t t = std::max(t0, node->key); t < end; ++t) {
                const uint32_t removals = treap.Removals();
                callback(t, std::as_const(node->data));
                if (removals != treap.Removals()) return Simulate(t + 1, t1, callback);
            }
            node = next;
        }
    }

private:
    Treap<T> treap;
};

}  // namespace Stratolance::Match
