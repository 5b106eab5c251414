// The factory itself, screens that the framework asks for, and the hangar.
#include "core/IAppDelegate.h"
#include "engine/device/Device.h"
#include "match/render/aircraft/AircraftVisualCollection.h"
#include "platform/services/support/CustomerSupport.h"
#include "screens/ViewControllerFactory.h"
#include "screens/chat/ChatViewController.h"
#include "screens/hangar/HangarViewController.h"
#include "screens/workshop/AircraftStoreViewController.h"
#include "ui/framework/overlays/CrosshairView.h"
#include "ui/framework/overlays/LoadingView.h"
#include "ui/framework/overlays/ToastView.h"

namespace Stratolance {

// The three parameters are kept by reference and must outlive the factory. The wireframe, caches
// and requestors are not known yet; they come later through Inject, and Services() can't be used
// before that.
ViewControllerFactory::ViewControllerFactory(RemoteConfigCollection& configCollection, GameCollections& collections,
                                             IAppDelegate& appDelegate)
    : configCollection(configCollection),
      collections(collections),
      appDelegate(appDelegate),
      customerSupport(std::make_unique<Dravo::Modules::CustomerSupportModule::CustomerSupport>()),
      aircraftVisuals(std::make_unique<Match::AircraftVisualCollection>()) {
    customerSupport->Initialize();
    // The handler captures this, so it must not stay registered after the factory is gone. The
    // destructor takes care of that.
    Engine::Device::Current().SetOwnPages([this](const std::string& address) { return OpenHelp(address); });
}
ViewControllerFactory::~ViewControllerFactory() {
    // Replaces the handler that holds this with an empty one. Without it, opening an address later
    // would call into a destroyed factory.
    Engine::Device::Current().SetOwnPages({});
}

/// Opens addresses such as stratolance-help://NUMBER, which stand for articles of the help centre. Ignores what follows
/// the number. Returns false for other addresses.
bool ViewControllerFactory::OpenHelp(const std::string& address) {
    constexpr std::string_view Scheme = "stratolance-help://";
    // A help address is also refused while customer support is not initialized, so false does not
    // prove that the address was a foreign one.
    if (!address.starts_with(Scheme) || !customerSupport->Initialized()) return false;
    // Skips the prefix and lets atoll read up to the first character that is not a digit: "42/faq"
    // gives article 42. Without digits the result is 0.
    customerSupport->ShowHelpCenterArticle(std::atoll(address.c_str() + Scheme.size()));
    return true;
}

// Stores addresses and takes no ownership, so the objects must live as long as the factory uses
// them.
void ViewControllerFactory::Inject(Harrowen::MetagameBase::IMetagameClient* newClient, SceneWireframe& newWireframe,
                                   MetagameCacheCollection& newCaches, MetagameRequestorCollection* newRequestors) {
    client = newClient;
    wireframe = &newWireframe;
    cacheCollection = &newCaches;
    requestorCollection = newRequestors;
}

// Services() reads these pointers when a screen is built, so call this before creating screens
// that show ads.
void ViewControllerFactory::InjectAds(IAdsMediation& mediation, AdsLimiter& limiter) {
    ads = &mediation;
    adsLimiter = &limiter;
}

std::unique_ptr<IChatViewController> ViewControllerFactory::CreateChatViewController() {
    // Returns null while there is no chat, so callers must check the result.
    if (!chat) return nullptr;
    return std::make_unique<ChatViewController>(Services(), appDelegate);
}

// Uses the caller's wireframe, not the injected one.
std::unique_ptr<ViewController> ViewControllerFactory::CreateCrosshairViewController(SceneWireframe& shownIn) {
    return std::make_unique<CrosshairViewController>(shownIn);
}

std::unique_ptr<IToastViewController> ViewControllerFactory::CreateToastViewController() {
    return std::make_unique<ToastViewController>();
}

std::unique_ptr<ILoadingViewController> ViewControllerFactory::CreateLoadingViewController() {
    return std::make_unique<LoadingViewController>();
}

void ViewControllerFactory::CloseHelp() {
    customerSupport->Close();
}

// The values are matched to the fields of ScreenServices by position, so keep both in the same
// order. The wireframe and the caches are dereferenced here, while the requestors, ads and chat go
// on as they are. Customer support stays owned by the factory.
ScreenServices ViewControllerFactory::Services() {
    return {*wireframe,  *this, *cacheCollection, requestorCollection,   configCollection,
            collections, ads,   adsLimiter,       customerSupport.get(), chat,
            newsMailbox};
}

// Hangar and workshop

std::unique_ptr<HangarViewController> ViewControllerFactory::CreateHangarViewController() {
    // The client is passed separately because Services() does not include it.
    return std::make_unique<HangarViewController>(Services(), client, appDelegate);
}

std::unique_ptr<AircraftStoreViewController> ViewControllerFactory::CreateAircraftStoreViewController(
    const std::string& initialAircraftId) {
    return std::make_unique<AircraftStoreViewController>(Services(), initialAircraftId);
}

}  // namespace Stratolance
