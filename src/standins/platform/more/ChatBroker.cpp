/*
 * Keeps one MQTT connection as the broker's administrator and sends batches of security commands
 * through it. Command joins or starts a connection attempt, files a numbered entry in the shared
 * map of waiting commands and publishes the batch; HandleAnswers completes that entry when the
 * answer arrives. If the connection breaks first, the entry is completed without a value and
 * Command tries again. Messages in other topics go to the listener.
 */
#include "standins/platform/more/ChatBroker.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Uuid.h"
#include "standins/platform/LocalService.h"

namespace Stratolance {
namespace {

constexpr const char *CommandTopic = "$CONTROL/dynamic-security/v1",
                     *AnswerTopic = "$CONTROL/dynamic-security/v1/response", *RoomTopics = "chat/#";

}  // namespace

// Callers share one attempt: while it runs, and as long as its connection holds, they get the same
// task. After a failure or a lost connection, the next call starts anew.
Engine::Task<> ChatBroker::Connect() {
    const bool isUnder = connecting && !connecting.Done();
    const bool isThere = connecting && !connecting.Failed() && connection && connection->IsConnected();
    if (!isUnder && !isThere) connecting = ConnectAnew();
    return connecting;
}

Engine::Task<> ChatBroker::ConnectAnew() {
    // Waiting commands must be woken before the connection is replaced. Otherwise they would find
    // the new one connected and keep waiting for an answer that was lost with the old one.
    AbandonCommands();
    const Engine::MqttLogin login{.host = access.host,
                                  .port = access.port,
                                  .clientId = "stand-in-" + Engine::NewUuid(),
                                  .userName = access.userName,
                                  .password = access.password,
                                  .caFile = access.caFile};
    connection = std::make_unique<Engine::MqttConnection>(
        login, [this](const std::string& topic, const std::string& payload) { HandleMessage(topic, payload); });
    const Engine::MqttConnectResult answer = co_await connection->Connected();
    if (answer != Engine::MqttConnectResult::Success) {
        throw std::runtime_error("The chat's broker refuses the administrator's login: " +
                                 std::string(Engine::EnumName(answer)));
    }
    for (const char* topic : {AnswerTopic, RoomTopics}) {
        co_await connection->Subscribe(topic);
    }
}

Engine::Task<std::vector<std::string>> ChatBroker::Command(std::vector<Engine::Json> commands) {
    constexpr int MostTries = 3;
    const Engine::TimeSpan betweenLooks = Engine::TimeSpan::FromMilliseconds(20);
    for (int tries = 0; tries < MostTries; ++tries) {
        co_await Connect();
        // The whole batch shares one number. Each try takes a new one, so a late answer to an
        // earlier try matches no entry.
        const std::string number = std::to_string(++lastCommand);
        for (Engine::Json& command : commands) command["correlationData"] = number;
        // The entry has to exist before the batch is published, because HandleAnswers drops
        // answers without one.
        const auto answered = waiting[number].GetTask();
        connection->Publish(CommandTopic, Engine::JsonText({{"commands", commands}}));
        while (!answered.Done()) {
            // This also completes the entry awaited here, which ends the loop without a value.
            if (!connection->IsConnected()) AbandonCommands();
            co_await Engine::Delay(betweenLooks);
        }
        if (const auto& problems = answered.Result()) co_return *problems;
    }
    throw std::runtime_error("The connection to the chat's broker breaks again and again");
}

void ChatBroker::HandleMessage(const std::string& topic, const std::string& payload) {
    if (topic == AnswerTopic) {
        HandleAnswers(payload);
    } else {
        listener(topic, payload);
    }
}

void ChatBroker::HandleAnswers(const std::string& payload) {
    std::vector<std::string> problems;
    std::string number;
    const Engine::Json answers = Engine::ParseJson(payload);
    for (const Engine::Json& answer : answers.at("responses")) {
        problems.push_back(TextOf(answer, "error"));
        number = TextOf(answer, "correlationData");
    }
    const auto found = waiting.find(number);
    if (found == waiting.end()) return;
    found->second.Complete(std::move(problems));
    waiting.erase(found);
}

void ChatBroker::AbandonCommands() {
    // No value means that the answer was lost. An answer that did arrive is a list, even if all
    // its error texts are empty.
    for (const auto& [number, answered] : waiting) answered.Complete(std::nullopt);
    waiting.clear();
}

}  // namespace Stratolance
