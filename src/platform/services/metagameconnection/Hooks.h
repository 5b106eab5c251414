#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "protocol/Message.h"

namespace Harrowen::MetagameBase {

/// The container in which the game's own messages travel inside those of the login: a list in which each is found by
/// its type.
class IHookSerializer {
public:
    virtual ~IHookSerializer() = default;
    virtual std::string Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const = 0;
    /// Fills in the first message of that type; false when there is none. Throws std::invalid_argument for bytes that
    /// are no container.
    virtual bool Unmarshal(std::string_view container, Protocol::Message& into) const = 0;
};

/// As a message.
class HookProtobufSerializer : public IHookSerializer {
public:
    std::string Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const override;
    bool Unmarshal(std::string_view container, Protocol::Message& into) const override;
};

/// As a JSON list of texts, each a message as JSON. The first that fits a type counts as being of it.
class HookJSONSerializer : public IHookSerializer {
public:
    std::string Marshal(const std::vector<std::unique_ptr<Protocol::Message>>& messages) const override;
    bool Unmarshal(std::string_view container, Protocol::Message& into) const override;
};

/// What a hook's method gets its arguments from.
class HookArguments {
public:
    template <class... Given>
    HookArguments(const IHookSerializer& serializer, std::string_view container, const Given&... given)
        : serializer(serializer), container(container), given{{&typeid(Given), &given}...} {}

    /// What the caller gave of that type, else the container's first message of it.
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

/// A method that takes part in a login. It asks by the types of its parameters for what it needs; the message that it
/// may return goes into the next container.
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
    /// The method's name in the text that the compiler has for a function with it as argument.
    static std::string_view NameIn(std::string_view signature);

    Function call;
};

/// Hooks that are called together, in the order in which they were added.
class HookPool {
public:
    explicit HookPool(std::shared_ptr<const IHookSerializer> serializer = std::make_shared<HookProtobufSerializer>())
        : serializer(std::move(serializer)) {}

    void Add(Hook hook) { hooks.push_back(std::move(hook)); }
    bool Empty() const { return hooks.empty(); }
    /// Returns the container with what they returned. The first failure ends the call and is thrown.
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
