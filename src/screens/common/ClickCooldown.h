#pragma once

namespace Stratolance {

/// Filters out accidental clicks on buttons that spend currency or items and stay in place. Call LetsThrough for each
/// click: it returns false within half a second of the last accepted click.
class ClickCooldown {
public:
    static constexpr double Seconds = 0.5;
    bool LetsThrough();

private:
    double lastAccepted = -Seconds;
};

}  // namespace Stratolance
