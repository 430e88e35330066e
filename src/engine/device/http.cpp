/*
 * Sends each request on a thread of its own and brings the answer back through the world's
 * mailbox, so that `done` runs where the mailbox is emptied, not on the thread of the transfer.
 * `Http::send` first settles what needs no network: a bad header, a `server` that stands in, a run
 * that is offline. Otherwise `fetch` sets up one libcurl handle and `perform` drives it, looking
 * at the shared flag `cancelled` as it goes. `Http::finish` gives running transfers a moment, then
 * raises that flag by letting go of `Transfers`.
 */
#include "engine/device/http.h"
#include "engine/core/world.h"
#include <algorithm>
#include <arpa/inet.h>
#include <curl/curl.h>
#include <future>

namespace {
using Cancelled = std::atomic<bool>;

struct Answer {
    std::string body;
    size_t longest;
};

// libcurl takes a return other than `count` as a failed write and ends the transfer. An answer of
// exactly `longest` bytes still passes; one byte more makes `fetch` report `unreachable`, without
// the part that had come.
size_t appendTo(char* bytes, size_t, size_t count, void* target) {
    auto& answer = *static_cast<Answer*>(target);
    if (answer.body.size() + count > answer.longest) return 0;
    answer.body.append(bytes, count);
    return count;
}

/// By the library's own reading of the address, so that "http://127.0.0.1@example.org" does not pass.
bool isLoopback(const std::string& url) {
    std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char* found = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) ||
        curl_url_get(parts.get(), CURLUPART_HOST, &found, 0))
        return false;
    std::string host = found;
    curl_free(found);
    in_addr address{};
    if (inet_pton(AF_INET, host.c_str(), &address) == 1) return ntohl(address.s_addr) >> 24 == 127;
    return host == "localhost" || host == "[::1]";
}

/// A line break in a header would begin another.
bool hasControlCharacter(const std::pair<std::string, std::string>& header) {
    return std::ranges::any_of(header.first + header.second,
                               [](unsigned char sign) { return sign < ' ' || sign == 127; });
}

// Runs one transfer through the multi interface, because that returns between steps and lets us
// look at `cancelled`, at the latest after 25 ms of silence. A transfer broken off has left no
// message, hence the fallback result.
CURLcode perform(CURL* curl, const Cancelled& cancelled) {
    constexpr int millisecondsBetweenLooks = 25;
    CURLM* multi = curl_multi_init();
    curl_multi_add_handle(multi, curl);
    int running = 0, left = 0;
    while (curl_multi_perform(multi, &running) == CURLM_OK && running > 0 && !cancelled)
        curl_multi_poll(multi, nullptr, 0, millisecondsBetweenLooks, nullptr);
    // The message belongs to the multi handle and is gone once the transfer is removed, so its
    // result is copied first.
    const CURLMsg* ending = curl_multi_info_read(multi, &left);
    CURLcode result = ending ? ending->data.result : CURLE_ABORTED_BY_CALLBACK;
    curl_multi_remove_handle(multi, curl);
    curl_multi_cleanup(multi);
    return result;
}

HttpResponse fetch(const HttpRequest& request, const std::string& certificates, const Cancelled& cancelled) {
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    CURL* curl = started == CURLE_OK ? curl_easy_init() : nullptr;
    if (!curl) return {.error = "the network library did not start"};

    Answer answer{.longest = request.longestAnswer};
    curl_slist* headers = nullptr;
    for (auto& [name, value] : request.headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
    bool staysHere = isLoopback(request.url);
    curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, staysHere ? "http,https" : "https");
    if (staysHere) curl_easy_setopt(curl, CURLOPT_NOPROXY, "*");
    curl_easy_setopt(curl, CURLOPT_SSL_VERIFYPEER, 1L);
    curl_easy_setopt(curl, CURLOPT_SSL_VERIFYHOST, 2L);
    if (!certificates.empty()) curl_easy_setopt(curl, CURLOPT_CAINFO, certificates.c_str());
    // A redirect comes back as an ordinary answer, say with status 302, for which `ok()` is false.
    // Following it could lead away from the address that `isLoopback` has judged.
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 0L);
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(request.timeLimit * 1000));
    // Without this, libcurl may use signals for its time limits, which does not go with several
    // threads.
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);  // a name server that hangs is not waited for
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, appendTo);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &answer);
    if (request.method != "GET") {
        curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        // The size is told, so a body may hold zero bytes. libcurl does not copy the body:
        // `request` must outlive `perform`.
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE, long(request.body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
    }
    CURLcode result = perform(curl, cancelled);
    long status = 0;
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_cleanup(curl);
    curl_slist_free_all(headers);

    using enum HttpResponse::Outcome;
    // `CURLE_OK` means only that the exchange was completed, so a 404 or 500 is `answered` too.
    if (result == CURLE_OK) return {answered, int(status), std::move(answer.body)};
    if (result == CURLE_UNSUPPORTED_PROTOCOL) return {.error = "only HTTPS may leave this machine"};
    return {.outcome = result == CURLE_OPERATION_TIMEDOUT ? timedOut : unreachable,
            .error = curl_easy_strerror(result)};
}
}

struct Http::Transfers {
    ~Transfers() { cancelled = true; }  // then each of `threads` waits for its end

    // Stands before `threads` and so is destroyed after them: running transfers hold a reference
    // to it until their futures have been waited for.
    Cancelled cancelled = false;
    std::vector<std::future<void>> threads;
};

void Http::send(HttpRequest request, Living* owner, std::function<void(const HttpResponse&)> done) {
    // The mailbox is fetched here, on the caller's thread. `answer` moves `done` out, so it may be
    // called only once.
    auto answer = [mailbox = world().mailbox, owner = Ref<Living>(owner),
                   done = std::move(done)](HttpResponse response) mutable {
        mailbox.post([owner, done = std::move(done), response = std::move(response)] {
            if (owner) done(response);
        });
    };
    if (std::ranges::any_of(request.headers, hasControlCharacter))
        return answer({.error = "a header holds a control character"});
    if (server) return answer(server(request));
    if (!online) return answer({.error = "this run has no network"});

    if (!transfers) transfers = std::make_shared<Transfers>();
    // Drops the futures of finished transfers, which would otherwise pile up until the end.
    // Destroying one that is still running would block here.
    std::erase_if(transfers->threads,
                  [](auto& thread) { return thread.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    auto transfer = [request = std::move(request), answer = std::move(answer), certificates = certificates,
                     &cancelled = transfers->cancelled]() mutable { answer(fetch(request, certificates, cancelled)); };
    transfers->threads.push_back(std::async(std::launch::async, std::move(transfer)));
}

void Http::finish() {
    // One deadline for all: if the first transfer takes 500 ms, the others have 300 left. What
    // still runs then is cancelled when `ending` goes out of scope.
    auto deadline = std::chrono::steady_clock::now() + std::chrono::milliseconds(800);
    if (auto ending = std::move(transfers))
        for (auto& thread : ending->threads) thread.wait_until(deadline);
}

Http& http() {
    static ClassWide<Http> only;
    return *only;
}
