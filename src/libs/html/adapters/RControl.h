#pragma once

#include <functional>
#include <string>

#include "libs/html/values/Geometry.h"

namespace Html {

/// The part of the screen that a page is shown on, with the mouse over it.
class RControl {
public:
    virtual ~RControl() = default;

    virtual bool LeftMouseButton() const = 0;
    virtual bool RightMouseButton() const = 0;
    virtual RPoint MouseLocation() const = 0;
    /// Of a clock that only goes forward, in seconds.
    virtual double Now() const = 0;

    virtual void SetCursorDefault() = 0;
    virtual void SetCursorHand() = 0;
    virtual void SetCursorIBeam() = 0;
    /// Something looks different now.
    virtual void Invalidate() = 0;
};

/// A list of things to do with what is under the mouse. It ends with its owner.
class RContextMenu {
public:
    virtual ~RContextMenu() = default;

    virtual int ItemsCount() const = 0;
    virtual void AddDivider() = 0;
    virtual void AddItem(const std::string& text, bool enabled, std::function<void()> onClick) = 0;
    virtual void RemoveLastDivider() = 0;
    virtual void Show(RControl& parent, RPoint location) = 0;
};

}  // namespace Html
