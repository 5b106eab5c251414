/*
 * Gives the scroll tests a world with a canvas and one simulated finger. Each touch, move or lift
 * is pushed as a pointer event and followed by one frame, so input always takes world time. The
 * finger's last place is remembered, which lets Drag go on from it and Lift release there; a test
 * therefore calls Touch first.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollArea.h"
#include "engine/world/World.h"

/// A screen of 1920 × 1080 units that is touched with one finger.
class ScrollTest : public testing::Test {
protected:
    static constexpr float FrameTime = 0.02f;

    ScrollTest() {
        Engine::Screen::Current().SetSize({1920, 1080});
        canvas.Add<Engine::Canvas>();
    }
    template <class T>
    T& Make(Engine::Vector2 size) {
        Engine::Entity& entity = Engine::Entity::Create("Widget", &canvas);
        Engine::RectTransform::Of(entity).Dock(Engine::Side::Center, size);
        return entity.Add<T>();
    }

    void Frame() { world.RunFrame(FrameTime); }
    void Push(Engine::PointerEvent::Kind kind, Engine::Vector2 place) {
        finger = place;
        Engine::InterfaceInput::Of(world).Push({kind, place, 0, {}, false});
        Frame();
    }
    void Touch(Engine::Vector2 place) { Push(Engine::PointerEvent::Kind::Down, place); }
    void Lift() { Push(Engine::PointerEvent::Kind::Up, finger); }
    /// Moves the finger by this distance, one step per frame.
    void Drag(Engine::Vector2 way, int steps) {
        Engine::Vector2 from = finger;
        for (int i = 1; i <= steps; ++i) {
            // Steps are measured from the start, so rounding does not add up: (0, 100) in two
            // steps from (960, 540) gives y = 590 and 640.
            Push(Engine::PointerEvent::Kind::Move, from + way * (float(i) / float(steps)));
        }
    }

    Engine::World world{{.content = "content"}};
    // Declared after the world, because members are built in this order and the canvas needs a
    // world to be created in.
    Engine::Entity& canvas = Engine::Entity::Create("Canvas");
    Engine::Vector2 finger;
};
