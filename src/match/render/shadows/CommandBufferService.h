#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/render/CommandList.h"

namespace Stratolance::Match {

/// Lists of drawing commands that several objects fill together, one list for each tag. A list is made anew when its
/// contributors change or somebody asks for it, not every frame.
class CommandBufferService {
public:
    using Callback = std::function<void(const std::string& tag, Engine::CommandList& list)>;
    /// First every contributor's initialize runs, then all that load, then all that render. Any may be missing.
    struct Callbacks {
        Callback initialize, load, render;
    };

    /// One contributor; it leaves when this is dropped. The list is made anew both times.
    class [[nodiscard]] Registration {
    public:
        Registration() = default;
        Registration(Registration&& other) noexcept = default;
        Registration& operator=(Registration&& other) noexcept;
        ~Registration() { Leave(); }

    private:
        friend class CommandBufferService;
        void Leave();

        std::weak_ptr<struct CommandBufferRegister> buffer;
        std::shared_ptr<const Callbacks> callbacks;
    };

    static Registration Register(const std::string& tag, Callbacks callbacks);
    /// Nothing happens when nobody ever registered for the tag.
    static void Update(const std::string& tag);
};

}  // namespace Stratolance::Match
