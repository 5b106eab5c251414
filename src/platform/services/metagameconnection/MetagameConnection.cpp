/*
 * Joins a client and a request queue into the platform's connection, which logs in, connects and
 * restores a lost connection. The constructor translates the client's status events into log
 * lines, queue resumption and the public events. Connect() waits for those public events to learn
 * its result. `reconnections` holds a value while automatic reconnection is under way, and
 * `mustStayDisconnected` keeps a new series from starting after a kick or a deliberate
 * disconnection.
 */
#include "platform/services/metagameconnection/MetagameConnection.h"

namespace Harrowen::Platform {

namespace {

MetagameBase::MetagameClient::Options ClientOptionsOf(const MetagameConnectionOptions& options,
                                                      MetagameBase::LoggerSource logger) {
    // The first four values are matched by position with the fields of Options, so their order
    // must stay the same in both places.
    return {options.host,
            options.port,
            options.connectionRetries,
            options.handshakeParameters,
            {.connecting = "[MetagameConnection] Will connect to host '{0}' on port '{1}'.",
             .stateOnConnect = "[MetagameConnection] (on connect) observed change to network state '{0}'.",
             .stateOnReconnect = "[MetagameConnection] (on reconnect) observed change to network state '{0}'.",
             .disconnecting = "[MetagameConnection] Will disconnect",
             .disconnectingForcefully = "[MetagameConnection] Will disconnect forcefully.",
             .logger = std::move(logger)}};
}

MetagameBase::RequestLogTexts RequestTexts(MetagameBase::LoggerSource logger) {
    return {.name = "[MetagameConnection]",
            .canceledIndependent = "Canceled independent request: {0}.",
            .canceledQueued = "Canceled queued request: {0}.",
            .finishedQueued = "Finished queued request response {0}. Clean corresponding request. Queue size: {1}.",
            .notFound = "Attempted to cancel request with identifier '{0}' but it wasn't found.",
            .logger = std::move(logger)};
}

std::string TextOf(const MetagameConnectionError& error) {
    return "MetagameConnectionError: Code=" + error.error + ", Exception=" + error.description;
}

std::unique_ptr<Quenza::QuenzaClient> OpenClient(const MetagameConnectionOptions& options) {
    return std::make_unique<Quenza::QuenzaClient>(Quenza::QuenzaClientOptions{
        .certificate = options.certificate,
        .connectionTimeout = Engine::TimeSpan::FromSeconds(options.connectionTimeoutInSeconds),
        .records = Engine::JsonNaming::SnakeCase});
}

}  // namespace

// The callback given to `requests` uses ForceDisconnect() because, unlike Disconnect(), it is
// reported to `status`. A failure that aborts the queue can thus lead to an automatic
// reconnection.
MetagameConnection::MetagameConnection(const MetagameConnectionOptions& options, MetagameConnectionServices given)
    : services(std::move(given)),
      client(ClientOptionsOf(options, services.logger), services.device, OpenClient(options)),
      requests(
          client, [this] { client.ForceDisconnect(); }, options.removeCancelledQueuedRequests,
          RequestTexts(services.logger)) {
    client.observe = services.observeRequest;
    client.onRequest = services.onRequest;
    if (options.customQueueServerErrorHandler) requests.SetErrorHandler(options.customQueueServerErrorHandler);
    client.SetStatusHandler(&status);
    OnFailedToConnect.Add([this](const MetagameConnectionError& error) {
        services.logger()->LogInfo("[MetagameConnection] failed to connected due to error: {0}.", TextOf(error));
    });
    status.OnConnectedEvent.Add([this, host = options.host, port = options.port](auto&) {
        // Ends the series of reconnections, so that the next loss starts again with the shortest
        // wait.
        reconnections.reset();
        services.logger()->LogInfo("[MetagameConnection] connected to host '{0}' on port '{1}'.", host, port);
        requests.ResumeRequests();
        OnConnected();
    });
    status.OnReconnectedEvent.Add([this](auto&) {
        reconnections.reset();
        services.logger()->LogInfo("[MetagameConnection] reconnected to server.");
        requests.ResumeRequests();
        OnReconnected();
    });
    status.OnKickedEvent.Add([this](auto&) {
        services.logger()->LogInfo("[MetagameConnection] kicked from server.");
        // Stays set until the next Connect(), so a Disconnected state that follows the kick
        // doesn't start a reconnection.
        mustStayDisconnected = true;
        OnKicked();
    });
    status.OnDisconnectedEvent.Add(
        [this, mends = options.isAutomaticReconnectionEnabled](auto&, const MetagameConnectionError* error) {
            if (error) {
                services.logger()->LogInfo("[MetagameConnection] disconnected from server due to error: {0}.",
                                           TextOf(*error));
            } else {
                services.logger()->LogInfo("[MetagameConnection] disconnected from server.");
            }
            if (mends && !mustStayDisconnected) {
                // The series starts before the listeners are told, so a listener that calls
                // Disconnect() in response ends it. ReconnectLater() raises the 0 to 1.
                reconnections = 0;
                ReconnectLater();
            }
            OnDisconnected(error);
        });
    status.OnFailedToConnectEvent.Add([this](auto&, const MetagameConnectionError* error) {
        // The client may pass null, but listeners of OnFailedToConnect receive a reference.
        const MetagameConnectionError known =
            error ? *error : MetagameConnectionError{"Lost", "The server closed the connection"};
        // Continues a running series. Connect() clears `reconnections` before it connects, so the
        // failure of its own attempt isn't retried here.
        if (reconnections) ReconnectLater();
        OnFailedToConnect(known);
    });
}

// Returns nothing on success, or else the error. It waits twice: first for the login, a
// cancellation or Disconnect(), whichever comes first, then for the result of the connection. The
// local subscriptions last until the coroutine returns, so Disconnect() can end either wait.
Engine::Task<std::optional<MetagameConnectionError>> MetagameConnection::Connect(Engine::CancelToken token) {
    const Engine::TaskSource<std::optional<MetagameConnectionError>> outcome;
    const auto cancel = [outcome] { outcome.Complete(MetagameConnectionError{"TBD", "Connection was canceled."}); };
    const Engine::TaskSource<> answeredOrCancelled;
    const auto disconnected = disconnecting.Subscribe([cancel, answeredOrCancelled] {
        cancel();
        answeredOrCancelled.Complete();
    });
    const auto login = services.authenticate();
    login.Then([answeredOrCancelled] { answeredOrCancelled.Complete(); });
    token.OnCancel([answeredOrCancelled] { answeredOrCancelled.Complete(); });
    co_await answeredOrCancelled.GetTask();
    // At this point only Disconnect() can have completed `outcome`. It returns without raising
    // OnFailedToConnect, unlike a missing account.
    if (outcome.Done()) co_return outcome.GetTask().Result();
    // After a cancellation the login may still be running, so its result isn't read. The token
    // then counts as having no account.
    const auto account = token.Cancelled() ? std::nullopt : login.Result();
    if (!account) {
        const MetagameConnectionError error{"TBD",
                                            "Could not connect to Metagame server because authentication failed."};
        OnFailedToConnect(error);
        co_return error;
    }
    // These values stay in the client's options, so automatic reconnections send the same account
    // and token again.
    auto& handshake = client.HandshakeOptions();
    handshake["tenantID"] = account->tenantId;
    handshake["accountID"] = account->id;
    handshake["securityToken"] = account->securityToken;

    // Both subscriptions must exist before client.Connect(), or an early result could be missed.
    const auto connected = OnConnected.Subscribe([outcome] { outcome.Complete(std::nullopt); });
    const auto failed = OnFailedToConnect.Subscribe([outcome](auto& error) { outcome.Complete(error); });
    token.OnCancel(cancel);
    mustStayDisconnected = false;
    reconnections.reset();             // a planned reconnection would interrupt this one
    client.SetStatusHandler(&status);  // ClearAllSubscriptions() may have removed it
    client.Connect();
    co_return co_await outcome.GetTask();
}

// Waits, then makes one attempt; if that fails, the handler of OnFailedToConnectEvent calls this
// again. `reconnections` must hold a value on entry.
Engine::Task<> MetagameConnection::ReconnectLater() {
    constexpr double FirstWait = 0.5;  // seconds
    constexpr int LongestWait = 6;     // number of times that the wait is doubled
    const int attempt = ++*reconnections;
    // The waits are 0.5, 1, 2, 4, 8, 16 and 32 seconds. From the seventh attempt on, the shift
    // stays at 6, so the wait remains 32 seconds.
    co_await Engine::Delay(Engine::TimeSpan::FromSeconds(FirstWait * (1 << std::min(attempt - 1, LongestWait))));
    // If `reconnections` is empty after the wait, because a connection succeeded or Disconnect()
    // was called, the comparison is false and no attempt is made.
    if (reconnections == attempt && client.IsDisconnected()) client.Reconnect();
}

void MetagameConnection::Disconnect(bool isForceful) {
    // Both members must change before the client closes: a forceful disconnection is reported to
    // `status`, whose handler would otherwise start reconnecting.
    reconnections.reset();
    mustStayDisconnected = true;
    // Completes a waiting Connect() with the error "Connection was canceled."
    disconnecting();
    isForceful ? client.ForceDisconnect() : client.Disconnect();
    if (services.countDisconnection) services.countDisconnection();
}

void MetagameConnection::TimedClient::Send(Quenza::QuenzaRequest request) {
    if (onRequest) onRequest(request.route, request.argument);
    if (observe) {
        // Copies the observer and the route, because `request` is moved away below and the reply
        // comes later. The steady clock keeps changes of the system time out of the measurement.
        auto tell = [observe = observe, route = request.route, start = std::chrono::steady_clock::now()](bool success) {
            const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
            observe(route, success, time.count());
        };
        // The observer is told before the caller's callback runs, so the time excludes the
        // caller's own work. The wrapper is set even if the caller gave no callback, hence the
        // check of `then`.
        request.success = [tell, then = std::move(request.success)](Quenza::Body reply) {
            tell(true);
            if (then) then(std::move(reply));
        };
        request.failure = [tell, then = std::move(request.failure)](const MetagameError& error) {
            tell(false);
            if (then) then(error);
        };
    }
    MetagameClient::Send(std::move(request));
}

}  // namespace Harrowen::Platform
