#include "engine/device/http.h"
#include "engine/core/world.h"
#include <curl/curl.h>
#include <thread>

namespace {
constexpr size_t longestAnswer = 16 << 20;  // bytes

size_t appendTo(char* bytes, size_t, size_t count, void* text) {
    auto& body = *static_cast<std::string*>(text);
    if (body.size() + count > longestAnswer) return 0;
    body.append(bytes, count);
    return count;
}

HttpResponse fetch(const HttpRequest& request) {
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    CURL* curl = started == CURLE_OK ? curl_easy_init() : nullptr;
    if (!curl) return {.error = "the network library did not start"};

    HttpResponse response;
    curl_slist* headers = nullptr;
    for (auto& [name, value] : request.headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
    curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(request.timeLimit * 1000));
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, appendTo);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &response.body);
    if (request.method != "GET") {
        curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE, long(request.body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
    }
    CURLcode result = curl_easy_perform(curl);
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_cleanup(curl);
    curl_slist_free_all(headers);

    using enum HttpResponse::Outcome;
    if (result != CURLE_OK)
        return {.outcome = result == CURLE_OPERATION_TIMEDOUT ? timedOut : unreachable,
                .error = curl_easy_strerror(result)};
    response.outcome = answered;
    response.status = int(status);
    return response;
}
}

void Http::send(HttpRequest request, Living* owner, std::function<void(const HttpResponse&)> done) {
    auto answer = [mailbox = world().mailbox, owner = Ref<Living>(owner),
                   done = std::move(done)](HttpResponse response) mutable {
        mailbox.post([owner, done = std::move(done), response = std::move(response)] {
            if (owner) done(response);
        });
    };
    if (server) return answer(server(request));
    if (!online) return answer({.error = "this run has no network"});
    std::thread([request = std::move(request), answer = std::move(answer)]() mutable {
        answer(fetch(request));
    }).detach();
}

Http& http() {
    static ClassWide<Http> only;
    return *only;
}
