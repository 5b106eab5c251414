#pragma once

namespace Stratolance {

/// For buttons that spend something and stay in their place: takes one click and drops those that follow it at once.
class ClickCooldown {
public:
    static constexpr double Seconds = 0.5;
    bool LetsThrough();

private:
    double until = 0;
};

}  // namespace Stratolance
