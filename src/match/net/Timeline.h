#pragma once

#include <algorithm>

#include "match/net/Treap.h"

namespace Stratolance::Match {

/// What happens or holds at which tick: inputs, states to show later, actions to run. Of points at the same tick the
/// newest comes first in a walk, but the oldest is the one in force there. Allocates nothing once it has found its
/// size.
template <class T>
class Timeline {
    using Node = typename Treap<T>::Node;

public:
    /// Lasts until the point is removed.
    struct Point {
        int32_t tick;
        const T& data;
    };

    /// Points to walk over with a for loop. Meanwhile others may be added, but none removed.
    class Range {
    public:
        class Iterator {
        public:
            Iterator(Node* node, int32_t end) : node(node), end(end) {}
            Point operator*() const { return {node->x, node->data}; }
            Iterator& operator++() {
                node = node->GetNext();
                return *this;
            }
            bool operator==(std::default_sentinel_t) const { return !node || node->x >= end; }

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

    /// Beside what is at that tick already.
    void Add(int32_t t, T data) { treap.Add(t, std::move(data)); }
    /// Counts them one by one.
    int GetSize() const { return treap.GetSize(); }
    /// Those with t0 <= tick < t1.
    Range GetRange(int32_t t0, int32_t t1) const { return {treap, t0, t1}; }
    void Clear() { treap.Clear(); }
    void RemoveBefore(int32_t t) { treap.RemoveRange(INT32_MIN, t); }
    /// Removes what no longer matters from t on: the last point before t stays.
    void Prune(int32_t t) {
        if (Node* node = treap.GetLastBefore(t)) RemoveBefore(node->x);
    }

    /// Calls callback(a, b, factor) with the two points around t, once, or not at all before the first point. Beyond
    /// the newest point these are the last two and the factor is 1 or more.
    template <class Callback>
    void Lerp(float t, Callback&& callback) const {
        Node* a = treap.GetLastBefore(Engine::Saturate<int64_t>(double(t)) + 1);
        if (!a) return;
        Node* b = a->GetNext();
        if (!b) {
            b = a;
            if (Node* previous = a->GetPrevious()) a = previous;
        }
        Lerp(t, Point{a->x, a->data}, Point{b->x, b->data}, callback);
    }
    template <class Callback>
    static void Lerp(float t, Point a, Point b, Callback&& callback) {
        callback(a, b, a.tick == b.tick ? 1 : (t - float(a.tick)) / float(int64_t(b.tick) - a.tick));
    }

    /// Calls callback(tick, data) for every tick from t0 up to t1, with the data in force there. The callback may
    /// change the timeline.
    template <class Callback>
    void Simulate(int32_t t0, int32_t t1, Callback&& callback) const {
        Node* node = treap.GetLastBefore(t0);
        if (!node) node = treap.GetFirstAfter(int64_t(t0) - 1);
        while (node && node->x < t1) {
            Node* next = node->GetNext();
            const int32_t end = next ? std::min(next->x, t1) : t1;
            for (int32_t t = std::max(t0, node->x); t < end; ++t) {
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
