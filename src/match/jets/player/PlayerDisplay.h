#pragma once

namespace Stratolance::Match {

/// The functions of the player's HUD that the camera uses.
class IPlayerDisplay {
public:
    virtual ~IPlayerDisplay() = default;
    virtual void SetBlind(bool blind) = 0;
};

}  // namespace Stratolance::Match
