#pragma once

#include <deque>
#include <vector>

namespace Dravo {

/// The last few values of something that is measured, with their sum.
class WindowAccumulatedLinkedList {
public:
    /// Throws std::invalid_argument for a window below 1.
    explicit WindowAccumulatedLinkedList(int window);

    void AddLast(int value);
    /// Throws std::invalid_argument while there is none.
    void ChangeLast(int value);
    /// How far the newest value is from the one before; 0 while there are not two.
    double DiffLastTwo() const;
    int Count() const { return int(values.size()); }
    double Sum() const { return sum; }
    /// -1 while there is none.
    double Mean() const { return values.empty() ? -1 : sum / double(values.size()); }

private:
    size_t window;
    std::deque<double> values;
    double sum = 0;
};

/// All samples of one kind since the last report. Whatever it is asked for is -1 while there are none.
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
