#pragma once

namespace Stratolance::Match {

/// The player's display in a match, as far as the camera tells it something.
class IPlayerDisplay {
public:
    virtual ~IPlayerDisplay() = default;
    virtual void SetBlind(bool blind) = 0;
};

}  // namespace Stratolance::Match
