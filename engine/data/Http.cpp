#include "engine/data/HttpTransfer.h"

#include <algorithm>
#include <mutex>
#include <thread>

namespace Engine
{
namespace
{
// The thread that carries all requests. It starts with the first one and ends with the program.
class HttpTransport
{
public:
    static HttpTransport& Instance()
    {
        static HttpTransport transport;
        return transport;
    }

    void Start(std::shared_ptr<HttpTransfer> transfer)
    {
        ++underWay;
        {
            const std::lock_guard lock(mutex);
            arrivals.push_back(std::move(transfer));
        }
        Wake();
    }

    void Wake() { curl_multi_wakeup(connections); }
    int CountUnderWay() const { return underWay; }

private:
    HttpTransport()
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        connections = curl_multi_init();
        thread = std::thread([this] { Run(); });
    }

    ~HttpTransport()
    {
        isEnding = true;
        Wake();
        thread.join();
        for (const auto& transfer : transfers)
        {
            curl_multi_remove_handle(connections, transfer->Connection());
            End(*transfer);
        }
        curl_multi_cleanup(connections);
        curl_global_cleanup();
    }

    void Run()
    {
        while (!isEnding)
        {
            TakeArrivals();
            DropAbandoned();
            int running = 0;
            curl_multi_perform(connections, &running);
            int left = 0;
            while (const CURLMsg* const message = curl_multi_info_read(connections, &left))
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            curl_multi_poll(connections, nullptr, 0, 1000, nullptr);
        }
    }

    void TakeArrivals()
    {
        std::vector<std::shared_ptr<HttpTransfer>> taken;
        {
            const std::lock_guard lock(mutex);
            taken.swap(arrivals);
        }
        for (auto& transfer : taken)
        {
            if (transfer->IsAbandoned || !transfer->Prepare())
            {
                End(*transfer);
                continue;
            }
            curl_multi_add_handle(connections, transfer->Connection());
            transfers.push_back(std::move(transfer));
        }
    }

    void DropAbandoned()
    {
        std::erase_if(transfers, [this](const std::shared_ptr<HttpTransfer>& transfer) {
            if (!transfer->IsAbandoned) return false;
            curl_multi_remove_handle(connections, transfer->Connection());
            End(*transfer);
            return true;
        });
    }

    void Finish(CURL* connection, CURLcode result)
    {
        const auto found = std::find_if(transfers.begin(), transfers.end(),
                                        [&](const auto& transfer) { return transfer->Connection() == connection; });
        curl_multi_remove_handle(connections, connection);
        if ((*found)->Finish(result))
        {
            End(**found);
            transfers.erase(found);
        }
        else curl_multi_add_handle(connections, connection);
    }

    void End(HttpTransfer& transfer)
    {
        // In this order: whoever counts none finds every answer there, and lets no time pass before it is taken.
        transfer.Close();
        --underWay;
    }

    CURLM* connections = nullptr;
    std::mutex mutex;
    std::vector<std::shared_ptr<HttpTransfer>> arrivals;
    std::vector<std::shared_ptr<HttpTransfer>> transfers;
    std::atomic<int> underWay = 0;
    std::atomic<bool> isEnding = false;
    std::thread thread;
};
}

HttpCall::HttpCall(HttpRequest request) : transfer(std::make_shared<HttpTransfer>(std::move(request)))
{
    HttpTransport::Instance().Start(transfer);
}

HttpCall::~HttpCall()
{
    if (IsOver()) return;
    transfer->IsAbandoned = true;
    HttpTransport::Instance().Wake();
}

bool HttpCall::IsOver() const { return transfer->IsOver; }

HttpAnswer HttpCall::TakeAnswer() { return std::move(transfer->Answer); }

int HttpCall::CountUnderWay() { return HttpTransport::Instance().CountUnderWay(); }
}
