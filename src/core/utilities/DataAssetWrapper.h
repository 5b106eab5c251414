#pragma once

#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// A content file that holds one record: {"data": {…}}.
template <class T>
class DataAssetWrapper {
public:
    const T& Data() const { return data; }
    void SetData(T value) { data = std::move(value); }
    operator const T&() const { return data; }
    void Describe(Engine::Fields& fields) { fields("data", data); }

private:
    T data;
};

/// The names of the steps that lead a new player through the hangar, in order.
struct OnboardingData {
    std::vector<std::string> onboardingSteps;
    void Describe(Engine::Fields& fields) { fields("onboardingSteps", onboardingSteps); }
};
using OnboardingAsset = DataAssetWrapper<OnboardingData>;

/// The names of the reminders, in the order in which they are asked whether to appear.
struct ReminderData {
    std::vector<std::string> reminders;
    void Describe(Engine::Fields& fields) { fields("reminders", reminders); }
};
using ReminderAsset = DataAssetWrapper<ReminderData>;

}  // namespace Stratolance
