#pragma once

#include "backend/Api.h"

namespace backend {

int FindFreePort();
bool AcceptsConnections(const std::string& address);

/// Simulates a player's client, for tests and measurements.
class ServiceClient {
public:
    explicit ServiceClient(std::string address);
    ~ServiceClient();

    struct Response {
        int status = 0;
        std::string body;
    };
    Response Send(std::string_view method, std::string_view target, std::string_view body = {});
    /// Sends a request without reading the answer.
    void Begin(std::string_view method, std::string_view target, std::string_view body = {});

    /// Sends an action such as "Social/Match/PassTurn", with the player's tokens. Each call is a new request.
    json::object Ask(std::string_view action, json::object body = {}) {
        return Repeat(action, std::move(body), ++requests);
    }
    /// Sends a request with this number. If the number was used before, the service treats the request as a retry.
    json::object Repeat(std::string_view action, json::object body, int number) {
        std::vector<std::string> parts;
        for (const auto part : std::views::split(action, '/')) parts.emplace_back(part.begin(), part.end());
        std::string target = fmt::format("/{}?Action={}", parts.at(0), parts.at(1));
        if (parts.size() > 2) target += fmt::format("&{}Action={}", parts[1], parts[2]);
        body.insert({{"DeviceId", deviceId},
                     {"AppId", 47},
                     {"UserSessionToken", accountToken},
                     {"GameSessionToken", playerToken}});
        const Response response = Send("POST", fmt::format("{}&__cb={}", target, number), json::serialize(body));
        if (response.status != 200)
            throw std::runtime_error(fmt::format("{} failed with status {}", action, response.status));
        return json::parse(response.body).as_object();
    }

    /// By default, creates an account for the key. With the action "Identity/Login", signs in to the account that has
    /// the key.
    json::object SignIn(std::string_view action = "Identity/CreateAccount", std::string key = NewKey()) {
        json::object answer =
            Ask(action, {{"credentials", {{{"credentialType", 1}, {"credentialKey", key}}}}, {"appId", 47}});
        if (answer.contains("Account")) UseAccount(answer.at("Account").as_object());
        deviceKey = std::move(key);
        return answer;
    }
    void UseAccount(const json::object& account) {
        const json::object& gameAccount = account.at("gameAccounts").at(0).as_object();
        accountToken = TextOf(account, "sessionToken");
        playerToken = TextOf(gameAccount, "sessionToken");
        id = NumberOf(gameAccount, "GameAccountId");
    }

    std::string accountToken, playerToken, deviceKey, deviceId = NewKey();
    std::string session;       ///< the header "Storage-Session"; empty: not sent
    std::string clientAddress; ///< sent in the header "Home", as the web server would do; not sent if empty
    std::string salt;          ///< secret for signing requests; if empty, they are not signed
    Id id = 0;
    int requests = 0;

private:
    struct Connection;
    std::unique_ptr<Connection> connection;
};

/// A player's side of the chat, for tests and measurements.
class ChatSocket {
public:
    ChatSocket(const std::string& address, std::string_view token);
    ~ChatSocket();

    void Send(std::string_view command, const json::object& payload);
    /// Sends a WebSocket ping, unlike the chat command "Ping".
    void SendPing();
    /// Waits for the next frame of that type, and returns its payload. Skips other types.
    json::object Await(std::string_view type);

private:
    struct Connection;
    std::unique_ptr<Connection> connection;
};

} // namespace backend
