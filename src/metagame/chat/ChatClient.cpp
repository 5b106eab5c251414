/*
 * Connects the player to the chat through a ChatManager that exists only between Connect and
 * Disconnect; a null pointer means that there is no connection, and reading then gives empty
 * results. Connect gathers the server, login and room names from the configuration and the caches.
 * Changes of the clan or party reach the manager through FollowRooms. The manager raises its
 * events directly on this object, so subscriptions of screens outlast a single connection.
 */
#include "metagame/chat/ChatClient.h"

#include "core/environment/EnvironmentChooser.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "data/RemoteConfigCollection.h"
#include "data/social/ChatData.h"
#include "data/social/ChatPassword.h"
#include "engine/base/Uuid.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/logging/Logger.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/party/MetagamePartyCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/player/MetagameTogglesCache.h"
#include "metagame/requests/AuthFile.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"

namespace Stratolance {
namespace {

// Derives the chat password from the security token in the login file. The result is empty both if
// the file holds no player and if reading it throws; only the second case is logged, and Connect
// continues either way.
std::string PasswordOfPlayer() {
    try {
        const auto player = AuthFile::GetAuthFilePersistency().Read<Harrowen::Authentication::Player>();
        return player ? ChatPassword(player->securityToken) : "";
    } catch (const std::exception& error) {
        Logger::LogError(error, "Can't read the player's login for the chat");
        return {};
    }
}

/// Returns the TLS options for the chat server. A chat on the same host as the metagame server uses that server's own
/// certificate; others need one from a public authority.
Engine::TlsOptions TrustIn(const ChatData& chat) {
    // Compares the host names as text, so another spelling of the same host gets the default
    // options.
    if (chat.ServerHost() != EnvironmentChooser::CurrentEnvironment().quenzaServerURL) return {};
    return {.caFile = EnvironmentChooser::CertificateFile()};
}

}  // namespace

ChatClient::ChatClient(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs)
    : caches(caches), configs(configs) {
    // A callback that runs before Connect does no harm, as FollowRooms does nothing without a
    // manager and Connect sets the rooms itself. `observers` is the last member and so is
    // destroyed first, which ends these callbacks before `chatManager` goes away.
    observers += caches.clan->AddCacheObserverCallback([this](auto&) { FollowRooms(); }, true);
    observers += caches.party->AddCacheObserverCallback([this](auto&) { FollowRooms(); }, true);
}
ChatClient::~ChatClient() = default;

// Rooms

ChatManager::Rooms ChatClient::Rooms() const {
    // With prefix "p", server 7 and language "en-US", the global room is "chat/p/room/general/7"
    // and the regional one "chat/p/room/general/7_en-US". On the legacy server they are
    // "chat/p/room/general" and "chat/p/room/general/en-US".
    const std::string base = "chat/" + configs.ChatData().Prefix() + "/room/";
    const auto localization = Dravo::LocalizationManager::Instance();
    const std::string language = localization ? localization->SelectedLanguage() : "en-US";
    const bool legacy = caches.player->IsDefaultLegacyServer();
    const std::string server = std::to_string(caches.player->GetServerID());
    ChatManager::Rooms rooms{
        {ChatTopic::Global, base + "general" + (legacy ? "" : "/" + server)},
        {ChatTopic::Regional, base + "general/" + (legacy ? "" : server + "_") + language},
    };
    // A room that doesn't apply is left out of the map rather than given an empty name.
    // ChatManager::SetRooms takes a missing topic as a room to leave.
    if (caches.clan->HasClan()) rooms[ChatTopic::Clan] = base + "clan/" + caches.clan->ClanId();
    if (caches.party->HasParty()) {
        rooms[ChatTopic::Party] =
            base + "player/" + caches.party->Party()->leaderId + "/party/" + caches.party->PartyId();
    }
    return rooms;
}

// Passes the complete list; the manager finds out what changed. Language and server are also read
// again here, so a new language takes effect with the next change of clan or party, or the next
// connection.
void ChatClient::FollowRooms() {
    if (chatManager) chatManager->SetRooms(Rooms());
}

void ChatClient::ChangeCurrentTopic(ChatTopic topic) {
    // Stored before the event, so that listeners that call Topic already get the new room.
    currentTopic = topic;
    ChangedTopic(topic);
}

// The connection

bool ChatClient::IsOffered(const MetagameCacheCollection& caches, const RemoteConfigCollection& configs) {
    return caches.featureToggles->Toggles().chatEnabled && configs.ChatData().Enabled();
}

void ChatClient::Connect() {
    const Stratolance::ChatData& chat = configs.ChatData();
    // IsConnected is also false while a connection is still being set up. Calling Connect again at
    // that time therefore replaces the manager and starts over.
    if (hasLeft || !CanConnect() || IsConnected() || EnvironmentChooser::IsLocalEnvironment()) return;
    // Clean up after a connection that was lost.
    Disconnect();
    const std::string& playerId = caches.player->PlayerId();
    chatManager = std::make_unique<ChatManager>(ChatConfiguration{.serverHost = chat.ServerHost(),
                                                                  .historyServerHost = chat.HistoryServerHost(),
                                                                  .serverPort = chat.ServerPort(),
                                                                  .useSsl = chat.UseSSL(),
                                                                  .playerId = playerId,
                                                                  .chatId = chat.Prefix() + ":" + playerId,
                                                                  .password = PasswordOfPlayer(),
                                                                  .tls = TrustIn(chat)},
                                                *this, *caches.player);
    // The manager isn't connected yet and only stores the names. It joins the rooms once the
    // server has accepted the login.
    chatManager->SetRooms(Rooms());
    chatManager->ConnectToEmqServer();
}

void ChatClient::Disconnect() {
    // The exchange empties the member and destroys the manager before the event is raised, so
    // listeners already see the chat as disconnected. A second call finds null and raises nothing.
    if (std::exchange(chatManager, nullptr)) ChatDisconnected();
}

void ChatClient::Leave() {
    // Set before disconnecting, so that a listener of ChatDisconnected that calls Connect can't
    // open the chat again.
    hasLeft = true;
    Disconnect();
}

void ChatClient::OnPause(bool paused) {
    if (paused) {
        Disconnect();
    } else {
        Connect();
    }
}

// Messages

void ChatClient::SendMessage(const std::string& text, ChatTopic topic, ChatMessageType type,
                             const std::function<void()>& onSuccess, const std::function<void()>& onFailure) {
    const MetagamePlayerCache& player = *caches.player;
    const Engine::DateTime now = AppDateTime::UtcNow();
    // Time-ordered ids keep several messages of the same second in order.
    ChatMessage message{.id = Engine::NewUuid(now.ToUnixMilliseconds()),
                        .timestamp = now.ToUnixSeconds(),
                        .type = type,
                        .message = text,
                        .gameID = configs.ChatData().Prefix()};
    message.player = {.publicID = player.PlayerId(),
                      .clanId = caches.clan->ClanId(),
                      .clanTag = caches.clan->Tag(),
                      .name = player.Name(),
                      .countryCode = player.CountryCode(),
                      .xp = player.XP(),
                      .partyID = caches.party->PartyId(),
                      .hasDivAduzPass = player.HasDivAduzPass()};
    // True means that the message was handed to the MQTT client, not that anyone received it.
    // Without a manager, PublishMessage isn't called and the message counts as failed.
    const bool sent = chatManager && chatManager->PublishMessage(topic, message);
    // Both callbacks are optional; an empty one is skipped.
    if (const auto& answer = sent ? onSuccess : onFailure) answer();
}

std::vector<ChatMessage> ChatClient::GetMessages(ChatTopic topic) const {
    if (!chatManager) return {};
    // Filters a copy, so the manager keeps the messages of muted players. Messages without a
    // player, such as clan notices, always pass.
    std::vector<ChatMessage> messages = chatManager->GetMessages(topic);
    const auto muted = EnvPlayerPrefs::GetMutedPlayers();
    std::erase_if(messages, [&](auto& one) { return one.player && muted.contains(one.player->publicID); });
    return messages;
}

int ChatClient::GetUnreadMessagesCount() const {
    int count = 0;
    for (ChatTopic topic : ChatTopics) count += GetUnreadMessagesCountByTopic(topic);
    return count;
}
int ChatClient::GetUnreadMessagesCountByTopic(ChatTopic topic) const {
    return chatManager ? chatManager->GetUnreadMessagesCount(topic) : 0;
}

void ChatClient::MarkMessagesAsRead(ChatTopic topic) {
    if (chatManager) chatManager->MarkAllAsRead(topic);
}

// Only stores the mute. GetMessages reads the stored list at each call, so nothing has to be
// deleted here.
void ChatClient::MutePlayer(const std::string& playerId, const std::string& playerName) {
    ChatUtils::MutePlayer(playerId, playerName);
}

}  // namespace Stratolance
