/*
 * Counts towards a target in equal steps and waits between them. The loop also ends once the text
 * reference is no longer set.
 */
#include "ui/framework/widgets/NumericText.h"

#include <algorithm>

#include "core/utilities/FormatUtils.h"

namespace Stratolance {

Engine::Routine TextUtils::AnimateNumericText(Engine::Ref<Engine::Text> textElement, int64_t from, int64_t to,
                                              std::string prefix, std::string suffix, float timeInterval) {
    constexpr int Steps = 25;
    // From 0 to 1000, the step is 40. From 0 to 10, it is raised to 1, so the count ends after 10
    // steps instead of 25.
    int64_t step = std::max<int64_t>(std::abs(to - from) / Steps, 1);
    for (int64_t current = from; textElement;) {
        current = current < to ? std::min(current + step, to) : std::max(current - step, to);
        textElement->SetText(prefix + FormatUtils::FormatInteger(current) + suffix);
        if (current == to) break;
        co_await Engine::Seconds{timeInterval / Steps};
    }
}

}  // namespace Stratolance
