/*
 * Fills one recycled chat row, which holds three alternative layouts: a player's message, news, or
 * a party invitation. Every setup goes through Show first, which picks the layout, stores the
 * click action and drops the join check of the row's previous use. The buttons are wired once, to
 * a handler that runs the stored action, so a row can be set up again and again without piling up
 * subscriptions. For an invitation that is still open, the stored join check is run in each frame.
 * Row heights are computed separately, from the message alone, and must agree with what the setup
 * displays.
 */
#include "screens/chat/ChatMessageView.h"

#include "core/utilities/FormatUtils.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<ChatMessageView> registered;

/// Heights of a row without its text.
constexpr float HeaderHeight = 78, SystemPadding = 30, InvitationHeight = 96, MinHeight = 60;

std::string LocalTime(int64_t timestamp) {
    // Limits the timestamp, because it comes from another player and can be any number.
    const Engine::DateTime utc = Engine::DateTime::FromUnixSeconds(std::clamp<int64_t>(timestamp, 0, 1LL << 36));
    // Asks for the offset at the moment of the message, not at the present one, so the time stays
    // right across a change to or from daylight saving time.
    const Engine::DateTime local = utc + Engine::World::Current().Time().LocalOffset(utc);
    return FormatUtils::FormatDay(local) + " - " + local.ToString("HH:mm");
}

}  // namespace

void ChatMessageView::Describe(Engine::Fields& fields) {
    fields("playerMessageItem", playerMessageItem)("ownSpace", ownSpace)("othersSpace", othersSpace);
    fields("ownBackground", ownBackground)("othersBackground", othersBackground)("topBarButton", topBarButton);
    fields("playerNameView", playerNameView)("messageText", messageText)("timestampText", timestampText);
    fields("systemMessageItem", systemMessageItem)("systemIcon", systemIcon)("systemText", systemText);
    fields("systemTimestampText", systemTimestampText)("invitePartyItem", invitePartyItem)("inviteText", inviteText);
    fields("teamCodeText", teamCodeText)("inviteTimestampText", inviteTimestampText)("joinButton", joinButton);
    fields("joinInactiveButton", joinInactiveButton)("textWidth", textWidth)("systemTextWidth", systemTextWidth);
}

void ChatMessageView::OnCreate() {
    // These buttons belong to different layouts, of which one is visible at a time, so they can
    // share a single action.
    for (Engine::Button* button : {topBarButton.Get(), systemMessageItem.Get(), joinButton.Get()}) {
        button->OnClick.Add([this] {
            // Calls a copy, because the action may replace the message in this row.
            if (const auto action = clicked) action();
        });
    }
}

void ChatMessageView::OnFrame() {
    // Only an open invitation has a join check. Rows of other kinds leave here, and their join
    // buttons stay untouched.
    if (!canJoinParty) return;
    const bool can = canJoinParty();
    joinButton->Owner().SetActive(can);
    joinInactiveButton->Owner().SetActive(!can);
}

void ChatMessageView::Show(Kind kind, std::function<void()> onClick) {
    playerMessageItem->SetActive(kind == Kind::Player);
    systemMessageItem->Owner().SetActive(kind == Kind::System);
    invitePartyItem->SetActive(kind == Kind::Invitation);
    clicked = std::move(onClick);
    // Without this, a row that showed an invitation before would go on switching its join buttons
    // in OnFrame.
    canJoinParty = {};
}

void ChatMessageView::SetupPlayerMessage(const ChatMessage& message, bool isItMe, const Engine::Sprite& flag,
                                         const Engine::Sprite& rank, std::function<void()> onTopBarClick) {
    Show(Kind::Player, std::move(onTopBarClick));
    ownSpace->SetActive(isItMe);
    othersSpace->SetActive(!isItMe);
    ownBackground->SetActive(isItMe);
    othersBackground->SetActive(!isItMe);
    // The message must have a player, because the optional is read without a check.
    const ChatMessage::UserInfo& player = *message.player;
    playerNameView->Setup(player.name, player.hasDivAduzPass, player.clanTag, flag, rank);
    // Markup typed by a player appears as plain characters. HeightFor strips nothing from sight
    // either: it measures the text in the same plain form.
    messageText->SetTags(false);
    messageText->SetText(message.message.value_or(""));
    timestampText->SetText(LocalTime(message.timestamp));
}

void ChatMessageView::SetupSystemMessage(const ChatMessage& message, const Engine::Sprite& icon,
                                         const std::string& text, std::function<void()> onClick) {
    Show(Kind::System, std::move(onClick));
    // Tests the stored action, because onClick was moved away by Show and no longer tells whether
    // there was one.
    systemMessageItem->SetInteractable(bool(clicked));
    systemIcon->SetPicture(icon);
    systemText->SetText(text);
    systemTimestampText->SetText(LocalTime(message.timestamp));
}

void ChatMessageView::SetupInvitePartyMessage(const ChatMessage& message, bool expired, std::function<bool()> canJoin,
                                              std::function<void()> onJoinClick) {
    Show(Kind::Invitation, std::move(onJoinClick));
    // The localized sentence keeps its tags, so those in the player's name are taken out before it
    // is inserted.
    inviteText->SetText(Dravo::LocalizationManager::GetLocalizedString("chatMessageInviteParty",
                                                                       Engine::WithoutTags(message.player->name)));
    teamCodeText->SetTags(false);
    teamCodeText->SetText(message.player->partyID);
    inviteTimestampText->Owner().SetActive(expired);
    inviteTimestampText->SetText(LocalTime(message.timestamp));
    // Both buttons start hidden, and an expired invitation leaves them so. Otherwise the call of
    // OnFrame below shows the right one at once instead of a frame later.
    joinButton->Owner().SetActive(false);
    joinInactiveButton->Owner().SetActive(false);
    if (expired) return;
    canJoinParty = std::move(canJoin);
    OnFrame();
}

float ChatMessageView::HeightFor(const ChatMessage& message, const std::string& news) const {
    if (message.type == ChatMessageType::PartyInvite) return InvitationHeight;
    if (message.type != ChatMessageType::User) {
        // A text 50 high needs 50 + 30 = 80. One 20 high would give 50, so the row gets the
        // minimum of 60.
        return std::max(MinHeight, systemText->Measure(news, systemTextWidth).y + SystemPadding);
    }
    // Limits the height, because a few very wide letters could fill the whole chat. The text shrinks to fit.
    constexpr float MostLines = 10;
    // The row displays tags as plain text, so they are measured as such.
    const float height = messageText->Measure(Engine::WithoutTags(message.message.value_or("")), textWidth).y;
    // If a line is 40 high, the text counts for at most 400, and the tallest row is 478.
    return std::min(height, MostLines * messageText->Measure("A").y) + HeaderHeight;
}

}  // namespace Stratolance
