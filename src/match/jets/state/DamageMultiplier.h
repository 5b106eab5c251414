#pragma once

#include <algorithm>
#include <vector>

namespace Stratolance::Match {

/// A product of damage factors. Factors added with Add can be removed again. Factors may be 0.
class DamageMultiplier {
public:
    operator float() const { return product; }

    /// Adds a permanent factor.
    DamageMultiplier& operator*=(float factor) {
        lasting *= factor;
        Multiply();
        return *this;
    }
    void Add(float factor) {
        passing.push_back(factor);
        Multiply();
    }
    /// Removes a factor that Add has added.
    void Remove(float factor) {
        auto place = std::find(passing.begin(), passing.end(), factor);
        if (place != passing.end()) passing.erase(place);
        Multiply();
    }

private:
    void Multiply() {
        product = lasting;
        for (float factor : passing) product *= factor;
    }

    float lasting = 1, product = 1;
    std::vector<float> passing;
};

}  // namespace Stratolance::Match
