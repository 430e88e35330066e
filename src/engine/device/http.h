#pragma once
#include "engine/core/life.h"
#include <functional>
#include <memory>
#include <utility>

struct HttpRequest {
    std::string url;
    std::string method = "GET";  ///< or "POST"
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    float timeLimit = 10;             ///< seconds
    size_t longestAnswer = 16 << 20;  ///< bytes
};

struct HttpResponse {
    enum class Outcome { answered, unreachable, timedOut };
    Outcome outcome = Outcome::unreachable;
    int status = 0;  ///< 200, 404, ...; 0 without an answer
    std::string body;
    std::string error;  ///< why there was no answer

    bool ok() const { return outcome == Outcome::answered && status / 100 == 2; }
};

/// Requests to servers: HTTPS with a certificate that the system trusts, plain HTTP only within this machine, and no
/// redirects. Tests and scripts reach no network: there nobody answers, unless `server` is set.
class Http {
public:
    /// `done` is called once, in a later frame and on the main thread, unless the owner has died by then.
    void send(HttpRequest request, Living* owner, std::function<void(const HttpResponse&)> done);
    void finish();  ///< at the end: lets what is on its way arrive, and ends the rest, all within a second

    std::function<HttpResponse(const HttpRequest&)> server;  ///< answers at once, in place of the network
    bool online = false;                                     ///< the windowed game switches this on
    std::string certificates;                                ///< a file of those to trust, for tests; else the system's

private:
    struct Transfers;
    std::shared_ptr<Transfers> transfers;
};
Http& http();
