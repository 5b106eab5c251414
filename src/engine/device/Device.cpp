/*
 * Connects the game with the player's desktop through replaceable functions: the constructor
 * installs defaults that use the current Desktop, and the setters swap them. Calls by class name
 * go through a table guarded by a mutex, which the other members don't use. Entity messages and
 * dialogs are posted to the world instead of running in the caller, so their targets and handlers
 * are looked up only when the posted function runs.
 */
#include "engine/device/Device.h"

#include "engine/base/Text.h"
#include "engine/device/DeviceInfo.h"
#include "engine/net/WebAddress.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<Device> device;

bool OpenBrowser(const std::string& url) {
    return Desktop::Current() && Desktop::Current()->OpenBrowser(url);
}

/// Returns a link to an e-mail address without its parameters, because some mail programs attach the files that these
/// name. Empty if it is another kind of link, or if the address contains unusual characters.
std::string CleanMailLink(std::string_view url) {
    constexpr std::string_view Scheme = "mailto:";
    if (!EqualIgnoringCase(url.substr(0, Scheme.size()), Scheme)) return {};
    const std::string_view address = url.substr(Scheme.size(), url.find('?') - Scheme.size());
    constexpr auto Usual = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789@._+-";
    if (address.empty() || address.find_first_not_of(Usual) != address.npos) return {};
    return std::string(Scheme) + std::string(address);
}

void CopyToClipboard(const std::string& text) {
    if (Desktop::Current()) Desktop::Current()->SetClipboard(text);
}

void ShowMessageBox(const Device::Dialog& dialog, const Device::Answer& answer) {
    if (Desktop::Current()) return answer(Desktop::Current()->Ask(dialog.title, dialog.message, dialog.buttons));
    Log(LogLevel::Info, "There is no display for the dialog \"" + dialog.title + "\": " + dialog.message);
    answer(-1);
}
}  // namespace

Device& Device::Of(World& world) {
    return device.Get(world);
}
Device& Device::Current() {
    return *device;
}

Device::Device(World& world) : world(world), browser(OpenBrowser), dialogs(ShowMessageBox), clipboard(CopyToClipboard) {
    SetClass("DeviceInfo", DeviceInfoClass(world));
}

Json Device::Call(std::string_view className, std::string_view method, const std::vector<Json>& arguments,
                  const DeviceListener& listener) {
    // FindClass returns a copy and releases the lock, so the method runs unlocked and may itself
    // call SetClass or Call.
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
    // An exact name wins over the short one: "a.b.DeviceInfo" is tried first, then "DeviceInfo".
    // Without a dot, npos + 1 wraps to 0 and the same name is looked up again.
    if (found == classes.end()) found = classes.find(name.substr(name.rfind('.') + 1));
    return found == classes.end() ? nullptr : found->second;
}

void Device::SendMessage(std::string entity, std::string method, Json argument) {
    world.Post([this, entity = std::move(entity), method = std::move(method), argument = std::move(argument)] {
        if (Entity* target = world.FindEntity(entity)) return target->SendMessage(method, argument);
        Log(LogLevel::Warning, "There is no entity for the device's message " + method + " to " + entity);
    });
}

bool Device::OpenUrl(const std::string& url) {
    if (ownPages && ownPages(url)) return true;
    // The parameter must be unsigned: where char is signed, the bytes of non-ASCII UTF-8
    // characters would be negative and count as control characters.
    bool clean = std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 0x7f; });
    if (IsWebAddress(url) && clean) return browser(url);
    if (const std::string mail = CleanMailLink(url); !mail.empty()) return browser(mail);
    Log(LogLevel::Warning, "Can't open this address in a browser: " + ValidUtf8(url));
    return false;
}

void Device::ShowDialog(Dialog dialog, Answer answer) {
    world.Post([this, dialog = std::move(dialog), answer = std::move(answer)] { dialogs(dialog, answer); });
}

void Device::SetCursor(Cursor value) {
    // The shape is stored even without a desktop, so GetCursor returns the last one set. The
    // desktop is called only on a change.
    if (std::exchange(cursor, value) != value && Desktop::Current()) Desktop::Current()->SetCursor(value);
}

void Device::Share(const Invitation& invitation) {
    if (shareSheet) return shareSheet(invitation);
    std::string content = invitation.text + "\n" + invitation.link;
    CopyText(content);
    // The answer must not be an empty std::function, because ShowMessageBox calls it without
    // checking, which would throw.
    ShowDialog({invitation.title, content, {"OK"}}, [](int) {});
}

}  // namespace Engine
