#pragma once

#include <deque>
#include <vector>

namespace Dravo {

/// The most recent values of a measurement, and their sum.
class WindowAccumulatedLinkedList {
public:
    /// Keeps the given number of values. Throws std::invalid_argument if it is less than 1.
    explicit WindowAccumulatedLinkedList(int window);

    void AddLast(int value);
    /// Replaces the newest value. Throws std::invalid_argument if the list is empty.
    void ChangeLast(int value);
    /// Returns the absolute difference between the last two values, or 0 if there are fewer than two.
    double DiffLastTwo() const;
    int Count() const { return int(values.size()); }
    double Sum() const { return sum; }
    /// Returns -1 if the list is empty.
    double Mean() const { return values.empty() ? -1 : sum / double(values.size()); }

private:
    size_t window;
    std::deque<double> values;
    double sum = 0;
};

/// All samples of one kind since the last report. Mean, Median, Max and Min return -1 if there are none.
class NetMetricsSortedList {
public:
    void Add(double metric);
    void Clear();
    int Count() const { return int(sorted.size()); }
    double Mean() const { return sorted.empty() ? -1 : sum / double(sorted.size()); }
    double Median() const;
    double Max() const { return sorted.empty() ? -1 : sorted.back(); }
    double Min() const { return sorted.empty() ? -1 : sorted.front(); }

private:
    std::vector<double> sorted;
    double sum = 0;
};

}  // namespace Dravo
