#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "protocol/Message.h"

namespace Harrowen::MetagameBase {

/// Packs several of the game's messages into one field of a login request or reply. Each message is found by its type.
class IHookSerializer {
public:
    virtual ~IHookSerializer() = default;
    virtual std::string Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const = 0;
    /// Reads the first message of the same type as `into`. Returns false if there is none. Throws std::invalid_argument
    /// if the container is malformed.
    virtual bool Unmarshal(std::string_view container, Protocol::Message& into) const = 0;
};

/// Packs the messages into one Protobuf message.
class HookProtobufSerializer : public IHookSerializer {
public:
    std::string Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const override;
    bool Unmarshal(std::string_view container, Protocol::Message& into) const override;
};

/// Packs the messages into a JSON list of texts, each of which is a message in JSON. The list doesn't contain types:
/// Unmarshal reads the first text that fits the requested type.
class HookJSONSerializer : public IHookSerializer {
public:
    std::string Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const override;
    bool Unmarshal(std::string_view container, Protocol::Message& into) const override;
};

/// Provides the arguments for the method of a hook.
class HookArguments {
public:
    template <class... Given>
    HookArguments(const IHookSerializer& serializer, std::string_view container, const Given&... given)
        : serializer(serializer), container(container), given{{&typeid(Given), &given}...} {}

    /// Returns the argument of type T that the caller has passed, or else the container's first message of that type.
    /// Throws std::invalid_argument if there is neither.
    template <class T>
    T Take(std::string_view method) const {
        for (auto& [type, value] : given) {
            if (*type == typeid(T)) return *static_cast<const T*>(value);
        }
        if constexpr (std::derived_from<T, Protocol::Message>) {
            T message;
            if (serializer.Unmarshal(container, message)) return message;
        }
        FailMissing(typeid(T), method);
    }

private:
    [[noreturn]] static void FailMissing(const std::type_info& type, std::string_view method);

    const IHookSerializer& serializer;
    std::string_view container;
    std::vector<std::pair<const std::type_info*, const void*>> given;
};

/// A method that takes part in a login. Its arguments are found by the types of its parameters. If the method returns a
/// message, the message is added to the container of the next request:
///     Hook::To<&MetagameCacheCollection::HookPlayerData>(caches)
class Hook {
public:
    /// The target must outlive the hook.
    template <auto Method, class Target>
    static Hook To(Target& target) {
        return Hook([&target, name = NameIn(__PRETTY_FUNCTION__)](const HookArguments& arguments) {
            return Call(target, Method, arguments, name);
        });
    }
    std::unique_ptr<Protocol::Message> operator()(const HookArguments& arguments) const { return call(arguments); }

private:
    using Function = std::function<std::unique_ptr<Protocol::Message>(const HookArguments& arguments)>;
    explicit Hook(Function call) : call(std::move(call)) {}

    template <class Target, class Class, class Result, class... Parameters>
    static std::unique_ptr<Protocol::Message> Call(Target& target, Result (Class::*method)(Parameters...),
                                                   [[maybe_unused]] const HookArguments& arguments,
                                                   [[maybe_unused]] std::string_view name) {
        std::tuple<std::decay_t<Parameters>...> values{arguments.Take<std::decay_t<Parameters>>(name)...};
        auto invoke = [&](auto&... each) { return (target.*method)(each...); };
        if constexpr (std::is_void_v<Result>) {
            std::apply(invoke, values);
            return nullptr;
        } else {
            return std::make_unique<Result>(std::apply(invoke, values));
        }
    }
    /// Extracts the method's name from a function signature that the compiler provides as text.
    static std::string_view NameIn(std::string_view signature);

    Function call;
};

/// Calls several hooks in the order in which they were added.
class HookPool {
public:
    explicit HookPool(std::shared_ptr<const IHookSerializer> serializer = std::make_shared<HookProtobufSerializer>())
        : serializer(std::move(serializer)) {}

    void Add(Hook hook) { hooks.push_back(std::move(hook)); }
    bool Empty() const { return hooks.empty(); }
    /// Returns a container with the messages that the hooks returned. If a hook throws, the remaining ones aren't
    /// called.
    template <class... Given>
    std::string CallHooks(std::string_view container, const Given&... given) const {
        const HookArguments arguments(*serializer, container, given...);
        std::vector<std::unique_ptr<Protocol::Message>> results;
        for (const Hook& hook : hooks) {
            if (auto result = hook(arguments)) results.push_back(std::move(result));
        }
        return serializer->Marshal(results);
    }

private:
    std::shared_ptr<const IHookSerializer> serializer;
    std::vector<Hook> hooks;
};

}  // namespace Harrowen::MetagameBase
