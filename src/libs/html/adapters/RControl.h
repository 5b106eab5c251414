#pragma once

#include <functional>
#include <string>

#include "libs/html/values/Geometry.h"

namespace Html {

/// The part of the screen that shows a page, with the state of the mouse.
class RControl {
public:
    virtual ~RControl() = default;

    virtual bool LeftMouseButton() const = 0;
    virtual bool RightMouseButton() const = 0;
    virtual RPoint MouseLocation() const = 0;
    /// Seconds on a clock that never goes backwards.
    virtual double Now() const = 0;

    virtual void SetCursorDefault() = 0;
    virtual void SetCursorHand() = 0;
    virtual void SetCursorIBeam() = 0;
    /// Requests that the page be painted again.
    virtual void Invalidate() = 0;
};

/// The menu that opens with a right click. It closes when it is destroyed.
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
