#pragma once

namespace Stratolance {

/// Drops the clicks that follow an accepted one within half a second. For buttons that spend something and stay in
/// place, where a second click is probably a mistake.
class ClickCooldown {
public:
    static constexpr double Seconds = 0.5;
    bool LetsThrough();

private:
    double until = 0;
};

}  // namespace Stratolance
