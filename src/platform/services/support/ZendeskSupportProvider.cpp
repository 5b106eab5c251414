/*
 * Connects requests for customer support with the in-game help desk and reports their progress to
 * the console and to analytics. Initialize checks the configuration and creates the entity that
 * holds the desk; the window is added to it at the first request that needs it. Requests for pages
 * and metadata pass through Run, which rejects them before initialisation and turns exceptions
 * into failure reports. Opening, closing and ticket results are reported later, by handlers
 * subscribed to the desk and the window.
 */
#include "platform/services/support/ZendeskSupportProvider.h"

#include "engine/base/EnumNames.h"
#include "engine/world/World.h"
#include "platform/services/support/CustomerSupportConfiguration.h"
#include "platform/services/support/CustomerSupportLogger.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Version of the support module. It is sent with every ticket.
static constexpr const char* Version = "1.2.5";

using Provider = ZendeskSupportProvider;
// The failure texts end with a colon and a space because ReportFailure appends the error directly.
const Provider::Operation Provider::OpenHelpCenterWindow{
    "Request to show help center window", "DRAVO_CUSTOMER_SUPPORT_SHOW_HELP_CENTER_WINDOW_REQUEST",
    "Help Center window open failed: ", "DRAVO_CUSTOMER_SUPPORT_SHOW_HELP_CENTER_WINDOW_FAILED"};
const Provider::Operation Provider::OpenSupportWindow{
    "Request to show support window", "DRAVO_CUSTOMER_SUPPORT_SHOW_SUPPORT_WINDOW_REQUEST",
    "Support window open failed: ", "DRAVO_CUSTOMER_SUPPORT_SHOW_SUPPORT_WINDOW_FAILED"};
const Provider::Operation Provider::PassMetadata{"Set metadata request", "DRAVO_CUSTOMER_SUPPORT_SET_METADATA_REQUEST",
                                                 "Set metadata failed: ", "DRAVO_CUSTOMER_SUPPORT_SET_METADATA_FAILED"};

// Reports

void ZendeskSupportProvider::Report(const std::string& line, const char* eventId, AnalyticsParameters parameters) {
    CustomerSupportLogger::LogToConsole(line);
    // The parameters are this function's own copy, so the addition doesn't reach the caller.
    parameters["subdomain"] = CustomerSupportConfiguration::Data().Url();
    CustomerSupportLogger::SendAnalyticsEvent(eventId, parameters);
}

void ZendeskSupportProvider::ReportFailure(const std::string& line, const char* eventId, const std::string& error,
                                           AnalyticsParameters parameters) {
    CustomerSupportLogger::LogErrorToConsole(line + error);
    parameters["subdomain"] = CustomerSupportConfiguration::Data().Url();
    // Calls that put the whole message into the line pass no error, and their event then has no
    // "error" entry.
    if (!error.empty()) parameters["error"] = error;
    CustomerSupportLogger::SendAnalyticsEvent(eventId, parameters);
}

/// Use the ticket's own form, not the current one: a ticket may be delivered in a later run, while the player writes
/// another.
static AnalyticsParameters FormOf(const Ticket& ticket) {
    return {{"form", ticket.formId == DefaultForm().Id ? std::string() : std::to_string(ticket.formId)}};
}

void ZendeskSupportProvider::OnPageShown(HelpDeskWindow::Page page, bool visible) const {
    if (page == HelpDeskWindow::Page::HelpCenter) {
        visible ? Report("Help Center window was opened", "DRAVO_CUSTOMER_SUPPORT_SHOW_HELP_CENTER_WINDOW_SUCCESS")
                : Report("Help center window was closed", "DRAVO_CUSTOMER_SUPPORT_HIDE_HELP_CENTER_WINDOW_SUCCESS");
    } else {
        visible ? Report("Support window was opened", "DRAVO_CUSTOMER_SUPPORT_SHOW_SUPPORT_WINDOW_SUCCESS")
                : Report("Support window was closed", "DRAVO_CUSTOMER_SUPPORT_HIDE_SUPPORT_WINDOW_SUCCESS");
    }
}

// Start and end

void ZendeskSupportProvider::Initialize() {
    // Also stops a second attempt after a failed one, since the status never returns to
    // NotInitialised. Neither OnInitializedSuccess nor OnInitializedFailed is raised here.
    if (status != InitialisationStatus::NotInitialised) {
        return ReportFailure(
            "Zendesk provider has already been initialized. Status: " + std::string(Engine::EnumName(status)),
            "DRAVO_CUSTOMER_SUPPORT_ALREADY_INITIALIZED");
    }
    Report("Request to initialize the Zendesk SDK", "DRAVO_CUSTOMER_SUPPORT_INITIALIZE_REQUEST");
    const auto& configuration = CustomerSupportConfiguration::Data();
    // Only the first missing setting is named: with both AppId and Url empty, the report mentions
    // AppId.
    const char* missing = configuration.appId.empty()      ? "Configuration AppId is null or empty"
                          : configuration.clientId.empty() ? "Configuration ClientId is null or empty"
                          : configuration.Url().empty()    ? "Configuration Url is null or empty"
                                                           : nullptr;
    if (missing) {
        status = InitialisationStatus::Failed;
        ReportFailure("Zendesk SDK initialize failed: ", "DRAVO_CUSTOMER_SUPPORT_INITIALIZE_FAILED", missing);
        return OnInitializedFailed();
    }
    Engine::Entity& object = Engine::Entity::Create("Dravo.Modules.CustomerSupport");
    // Without this the desk wouldn't outlast a change of scene.
    object.GetWorld().GetScenes().Keep(object);
    desk = &object.Add<HelpDesk>();
    subscriptions += desk->OnSent.Subscribe([](const Ticket& ticket) {
        Report("Ticket was submitted", "DRAVO_CUSTOMER_SUPPORT_SUBMIT_TICKET_SUCCESS", FormOf(ticket));
    });
    subscriptions += desk->OnFailed.Subscribe([](const Ticket& ticket, const std::string& error, bool) {
        ReportFailure("Ticket submission failed: ", "DRAVO_CUSTOMER_SUPPORT_SUBMIT_TICKET_FAILED", error,
                      FormOf(ticket));
    });
    // Analytics can't send events any more when the world destroys this provider.
    subscriptions += object.GetWorld().OnQuit.Subscribe(ReportEnd);
    // Must be set before OnInitializedSuccess is raised, because a handler may call SetMetadata or
    // open a page at once, and Run would reject that.
    status = InitialisationStatus::Initialised;
    Report("Zendesk SDK initialize succeeded", "DRAVO_CUSTOMER_SUPPORT_INITIALIZE_SUCCESS");
    OnInitializedSuccess();
}

// Only reports; the destructor does the cleaning up. It is static, so the quit handler doesn't
// depend on this provider.
void ZendeskSupportProvider::ReportEnd() {
    Report("Request to terminate the Zendesk SDK", "DRAVO_CUSTOMER_SUPPORT_TERMINATE_REQUEST");
    Report("Zendesk SDK terminate succeeded", "DRAVO_CUSTOMER_SUPPORT_TERMINATE_SUCCESS");
}

ZendeskSupportProvider::~ZendeskSupportProvider() {
    // The desk is also empty if Initialize was never called or has failed, and then there is
    // nothing to end.
    if (!desk) return;  // destroyed together with the world
    // While the world is quitting, the OnQuit handler takes care of this report, so it isn't sent
    // twice.
    if (!desk->GetWorld().Quitting()) ReportEnd();
    // Comes before the entity is destroyed, so that no event raised on the way can reach handlers
    // that use this provider.
    subscriptions.Clear();
    desk->Owner().DestroyNow();
}

// Needs the desk, so it may be called only after a successful Initialize. Run checks this first.
HelpDeskWindow& ZendeskSupportProvider::Window() {
    if (window) return *window;
    window = &desk->Owner().Add<HelpDeskWindow>();
    window->Initialize(*desk, CustomerSupportConfiguration::Data().userCanResetAnonymousIdentity);
    subscriptions += window->OnShown.Subscribe([this](auto page, bool visible) { OnPageShown(page, visible); });
    // This leads through Run back to Window(), which returns the existing window because the
    // member is already set.
    subscriptions += window->OnContact.Subscribe([this] { ShowSupport(); });
    subscriptions += window->Support().OnSubmissionRequested.Subscribe([](const Ticket& ticket) {
        Report("Request to submit ticket", "DRAVO_CUSTOMER_SUPPORT_SUBMIT_TICKET_REQUEST", FormOf(ticket));
    });
    return *window;
}

// Requests

void ZendeskSupportProvider::Run(const Operation& operation, const std::function<void(HelpDeskWindow&)>& action) {
    // Sends two events: a general one with the status, and the failure event of the operation, so
    // that each request is followed by an outcome.
    if (!Initialized()) {
        ReportFailure("Zendesk provider hasn't been initialized yet. Status: " + std::string(Engine::EnumName(status)),
                      "DRAVO_CUSTOMER_SUPPORT_NOT_INITIALIZED");
        return ReportFailure(operation.failure, operation.failureEvent, "Zendesk sdk not initialized");
    }
    Report(operation.request, operation.requestEvent);
    try {
        // The window is created inside the try block, so a failure to create it is reported like
        // one of the action. Success isn't reported here: OnPageShown does it for pages, and
        // SetMetadata for itself.
        action(Window());
    } catch (const std::exception& error) {
        ReportFailure(operation.failure, operation.failureEvent, error.what());
    }
}

// Doesn't go through Run, so it also works before initialisation.
Metadata ZendeskSupportProvider::GetMetadata() const {
    return {{MetadataConfig::SDK_VERSION_CUSTOM_FIELD_KEY, Version}};
}

void ZendeskSupportProvider::SetMetadata(const Metadata& metadata) {
    Run(PassMetadata, [&](HelpDeskWindow& shown) {
        shown.Support().SetHiddenFields(metadata);
        // Reached only if the fields were set without an exception; otherwise Run reports the
        // failure.
        Report("Set metadata was successful", "DRAVO_CUSTOMER_SUPPORT_SET_METADATA_SUCCESS");
    });
}

// Sections and articles share one number, and 0, as passed by ShowHelpCenter, means neither.
void ZendeskSupportProvider::OpenHelpCenter(int64_t sectionOrArticle) {
    Run(OpenHelpCenterWindow, [=](HelpDeskWindow& shown) { shown.ShowHelpCenter(sectionOrArticle); });
}

void ZendeskSupportProvider::ShowSupport() {
    Run(OpenSupportWindow, [](HelpDeskWindow& shown) { shown.ShowNewTicket(OfferedForms(), {}); });
}

void ZendeskSupportProvider::CreateAndShowTicket(const std::vector<std::string>& tags) {
    // Passes no forms, as the tags already say what the ticket is about. Capturing by reference is
    // fine because Run calls the action before it returns.
    Run(OpenSupportWindow, [&](HelpDeskWindow& shown) { shown.ShowNewTicket({}, tags); });
}

void ZendeskSupportProvider::CreateAndShowTicket(const ZendeskForm& form, const std::vector<std::string>& tags) {
    Run(OpenSupportWindow, [&](HelpDeskWindow& shown) { shown.ShowNewTicket({form}, tags); });
}

void ZendeskSupportProvider::Close() {
    // Uses the member rather than Window(), so that closing never creates a window. Before the
    // first request this does nothing and reports nothing.
    if (window) window->Close();
}

}  // namespace Dravo::Modules::CustomerSupportModule
