#pragma once

#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// A content file that contains one record in the form {"data": {…}}.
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

/// Names of the steps that introduce a new player to the hangar, in order.
struct OnboardingData {
    std::vector<std::string> onboardingSteps;
    void Describe(Engine::Fields& fields) { fields("onboardingSteps", onboardingSteps); }
};
using OnboardingAsset = DataAssetWrapper<OnboardingData>;

/// Names of the reminders, in the order in which they are checked.
struct ReminderData {
    std::vector<std::string> reminders;
    void Describe(Engine::Fields& fields) { fields("reminders", reminders); }
};
using ReminderAsset = DataAssetWrapper<ReminderData>;

}  // namespace Stratolance
