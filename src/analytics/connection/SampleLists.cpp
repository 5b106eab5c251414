/*
 * Keeps running statistics over samples: a sliding window that drops its oldest value when full,
 * and an ordered list that finds the median by position. Both adjust their sum with each change,
 * so a mean needs no loop.
 */
#include "analytics/connection/SampleLists.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Dravo {

WindowAccumulatedLinkedList::WindowAccumulatedLinkedList(int window) : window(size_t(window)) {
    if (window < 1) throw std::invalid_argument("Window must be > 0");
}

void WindowAccumulatedLinkedList::AddLast(int value) {
    if (values.size() == window) {
        // With a window of 3 holding 4, 5, 6, adding 7 drops the 4: the sum goes from 15 to 11,
        // then to 18.
        sum -= values.front();
        values.pop_front();
    }
    values.push_back(value);
    sum += value;
}

void WindowAccumulatedLinkedList::ChangeLast(int value) {
    if (values.empty()) throw std::invalid_argument("The list must have at least one element");
    sum += value - values.back();
    values.back() = value;
}

double WindowAccumulatedLinkedList::DiffLastTwo() const {
    return values.size() < 2 ? 0 : std::abs(values.back() - values[values.size() - 2]);
}

void NetMetricsSortedList::Add(double metric) {
    sorted.insert(std::ranges::lower_bound(sorted, metric), metric);
    sum += metric;
}

void NetMetricsSortedList::Clear() {
    sorted.clear();
    sum = 0;
}

double NetMetricsSortedList::Median() const {
    if (sorted.empty()) return -1;
    const size_t middle = sorted.size() / 2;
    // 1, 2, 4, 9 gives middle 2, so (2 + 4) / 2 = 3.
    return sorted.size() % 2 ? sorted[middle] : (sorted[middle - 1] + sorted[middle]) / 2;
}

}  // namespace Dravo
