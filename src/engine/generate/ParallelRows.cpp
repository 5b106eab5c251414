/*
 * Each thread claims blocks of 16 rows from a shared atomic counter until none are left.
 */
#include "engine/generate/ParallelRows.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace Engine {

void ParallelRows(int count, const std::function<void(int, int)>& work) {
    constexpr int Chunk = 16;
    int helpers = std::min(int(std::thread::hardware_concurrency()), (count + Chunk - 1) / Chunk) - 1;
    std::atomic<int> next = 0;
    auto run = [&] {
        for (int begin; (begin = next.fetch_add(Chunk)) < count;) work(begin, std::min(begin + Chunk, count));
    };
    // Declared after next and run, so that its destructor joins the threads before the variables
    // they use disappear.
    std::vector<std::jthread> threads;
    for (int i = 0; i < std::min(helpers, 7); ++i) threads.emplace_back(run);
    run();
}

}  // namespace Engine
