#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

/// Calls methods by name through an interceptor, which can inspect, change or refuse each call. No program uses this
/// file yet.
namespace Dravo::Toolbox {

/// An object whose methods can be called by name.
class ICallTarget {
public:
    virtual ~ICallTarget() = default;
    virtual Engine::Json Call(std::string_view method, const std::vector<Engine::Json>& args) = 0;
};

struct Invocation {
    std::string method;
    ICallTarget& target;
    std::vector<Engine::Json> args;

    Engine::Json Proceed() const { return target.Call(method, args); }
};

/// Decides whether and how a call is executed, and what the caller gets back.
class IInterceptor {
public:
    virtual ~IInterceptor() = default;
    virtual Engine::Json Intercept(Invocation& invocation) = 0;
};

class Proxy {
public:
    Proxy(ICallTarget& target, IInterceptor& interceptor) : target(target), interceptor(interceptor) {}

    Engine::Json Invoke(std::string_view methodName, std::vector<Engine::Json> args = {}) {
        Invocation invocation{std::string(methodName), target, std::move(args)};
        return interceptor.Intercept(invocation);
    }

private:
    ICallTarget& target;
    IInterceptor& interceptor;
};

}  // namespace Dravo::Toolbox
