#include "engine/device/Device.h"

#include <SDL.h>

#include "engine/base/Text.h"
#include "engine/device/Clipboard.h"
#include "engine/device/DeviceInfo.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<Device> device;

bool HasDisplay() {
    return SDL_WasInit(SDL_INIT_VIDEO) != 0;
}

bool OpenBrowser(const std::string& url) {
    return HasDisplay() && SDL_OpenURL(url.c_str()) == 0;  // starts xdg-open without a shell
}

void ShowMessageBox(const Device::Dialog& dialog, const Device::Answer& answer) {
    int pressed = -1;
    if (HasDisplay()) {
        std::vector<SDL_MessageBoxButtonData> buttons;
        for (auto& text : dialog.buttons) buttons.push_back({0, int(buttons.size()), text.c_str()});
        if (!buttons.empty()) buttons.front().flags = SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;
        SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION,
                               nullptr,
                               dialog.title.c_str(),
                               dialog.message.c_str(),
                               int(buttons.size()),
                               buttons.data(),
                               nullptr};
        if (SDL_ShowMessageBox(&box, &pressed) != 0) pressed = -1;
    } else {
        Log(LogLevel::Info, "Nobody sees the dialog \"" + dialog.title + "\": " + dialog.message);
    }
    answer(pressed);
}
}  // namespace

Device& Device::Of(World& world) {
    return device.Get(world);
}
Device& Device::Current() {
    return *device;
}

Device::Device(World& world) : world(world), browser(OpenBrowser), dialogs(ShowMessageBox) {
    SetClass("DeviceInfo", DeviceInfoClass(world));
}

Json Device::Call(std::string_view className, std::string_view method, const std::vector<Json>& arguments,
                  const DeviceListener& listener) {
    DeviceClass found = FindClass(className);
    return found ? found(method, arguments, listener) : Json();
}

void Device::SetClass(std::string name, DeviceClass value) {
    std::lock_guard guard(lock);
    classes[std::move(name)] = std::move(value);
}

DeviceClass Device::FindClass(std::string_view name) const {
    std::lock_guard guard(lock);
    auto found = classes.find(name);
    if (found == classes.end()) found = classes.find(name.substr(name.rfind('.') + 1));
    return found == classes.end() ? nullptr : found->second;
}

void Device::SendMessage(std::string entity, std::string method, Json argument) {
    world.Post([this, entity = std::move(entity), method = std::move(method), argument = std::move(argument)] {
        if (Entity* target = world.FindEntity(entity)) return target->SendMessage(method, argument);
        Log(LogLevel::Warning, "Nobody takes the device's message " + method + " to " + entity);
    });
}

bool Device::OpenUrl(const std::string& url) {
    bool web = StartsWithIgnoringCase(url, "http://") || StartsWithIgnoringCase(url, "https://");
    bool clean = std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 0x7f; });
    if (web && clean) return browser(url);
    Log(LogLevel::Warning, "This is no address to open in a browser: " + ValidUtf8(url));
    return false;
}

void Device::ShowDialog(Dialog dialog, Answer answer) {
    world.Post([this, dialog = std::move(dialog), answer = std::move(answer)] { dialogs(dialog, answer); });
}

void Device::Share(const Invitation& invitation) {
    if (shareSheet) return shareSheet(invitation);
    std::string content = invitation.text + "\n" + invitation.link;
    CopyToClipboard(content);
    ShowDialog({invitation.title, content, {"OK"}}, [](int) {});
}

void CopyToClipboard(const std::string& text) {
    if (HasDisplay()) SDL_SetClipboardText(text.c_str());
}

}  // namespace Engine
