#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/render/CommandList.h"

namespace Stratolance::Match {

/// Command lists that several objects fill together, one list for each tag. A list is rebuilt only when its
/// contributors change or Update is called, not every frame.
class CommandBufferService {
public:
    using Callback = std::function<void(const std::string& tag, Engine::CommandList& list)>;
    /// A rebuild first calls initialize of all contributors, then load of all, then render of all. Each may be empty.
    struct Callbacks {
        Callback initialize, load, render;
    };

    /// Registers a contributor for as long as this object lives. The list is rebuilt when it is registered and when it
    /// is removed.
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
    /// Rebuilds the list. Does nothing if no object has ever registered for the tag.
    static void Update(const std::string& tag);
};

}  // namespace Stratolance::Match
