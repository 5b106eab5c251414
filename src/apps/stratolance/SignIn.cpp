#include "apps/stratolance/SignIn.h"

#include "engine/device/Device.h"

using Engine::Json;

void SignInAs(Engine::World& world, const std::string& identity) {
    const Json token{{"userId", identity}, {"tokenString", identity}};
    Engine::Device::Of(world).SetClass("FacebookSdk",
                                       [token](std::string_view method, auto&, const Engine::DeviceListener& listener) {
                                           if (method == "init") listener("onInitComplete", {});
                                           if (method == "logInWithReadPermissions")
                                               listener("onResult", {Json::object({{"accessToken", token}})});
                                           return method == "isInitialized" ? Json(true) : Json();
                                       });
}
