/*
 * Keeps one command list for each tag and world, and refills it from the callbacks of all
 * contributors. Registering, leaving and an explicit Update all end in
 * CommandBufferRegister::Update, which starts from an empty list. The map owns the lists, while a
 * Registration shares its callbacks but refers to the list only weakly, so it may outlive the
 * list.
 */
#include "match/render/shadows/CommandBufferService.h"

#include <map>

#include "engine/world/World.h"

namespace Stratolance::Match {

using Engine::CommandList;

struct CommandBufferRegister {
    std::string tag;
    CommandList list;
    std::vector<std::shared_ptr<const CommandBufferService::Callbacks>> contributors;

    explicit CommandBufferRegister(const std::string& tag) : tag(tag), list(tag) {}

    void Update() {
        list.Clear();
        // Copied, because callbacks may add or remove contributors.
        const auto all = contributors;
        for (auto step : {&CommandBufferService::Callbacks::initialize, &CommandBufferService::Callbacks::load,
                          &CommandBufferService::Callbacks::render}) {
            for (auto& one : all) {
                // Calling an empty std::function would throw.
                if ((*one).*step) ((*one).*step)(tag, list);
            }
        }
    }
};

static const Engine::WorldLocal<std::map<std::string, std::shared_ptr<CommandBufferRegister>>> registeredBuffers;

CommandBufferService::Registration CommandBufferService::Register(const std::string& tag, Callbacks callbacks) {
    auto& buffer = (*registeredBuffers)[tag];
    // A new tag has a null entry at first. The entry stays in the map after its last contributor
    // has left.
    if (!buffer) buffer = std::make_shared<CommandBufferRegister>(tag);
    Registration registration;
    registration.buffer = buffer;
    registration.callbacks = std::make_shared<const Callbacks>(std::move(callbacks));
    buffer->contributors.push_back(registration.callbacks);
    buffer->Update();
    return registration;
}

void CommandBufferService::Update(const std::string& tag) {
    auto buffer = registeredBuffers->find(tag);
    if (buffer != registeredBuffers->end()) buffer->second->Update();
}

CommandBufferService::Registration& CommandBufferService::Registration::operator=(Registration&& other) noexcept {
    if (this != &other) {
        // Without this, the old callbacks would stay in their list with no owner to remove them.
        // In an assignment from Register, the new contributor is already in the list when the old
        // one leaves.
        Leave();
        buffer = std::move(other.buffer);
        callbacks = std::move(other.callbacks);
    }
    return *this;
}

void CommandBufferService::Registration::Leave() {
    // Emptying callbacks makes a second call harmless, and a moved-from object has none to begin
    // with.
    const auto left = std::exchange(callbacks, nullptr);
    auto shared = buffer.lock();
    if (!left || !shared) return;
    // Compares pointers, so only this registration's entry goes, even if another has equal
    // callbacks.
    std::erase(shared->contributors, left);
    shared->Update();
}

}  // namespace Stratolance::Match
