// ./play --bench-chat [GROUP...]: reads chats with photos, draws every frame, and prints what their frames cost.
#include "core/messages/messages.h"
#include "debug/bench/meter.h"
#include "debug/bench/played_bench.h"

namespace {
constexpr int photoPlaces[] = {1, 2, 3, 4, 5};  // street, drive, field, car park, quay
/// A dirty car, one with rust and scratches, three cars in one chat, and a photo that turns.
const std::vector<std::string> usualChats{"S_Old_Jatta", "S_Fix_M4", "S_Benz_S680", "S_Huracan"};

class ChatBench : public PlayedBench {
public:
    using PlayedBench::PlayedBench;

    void run(const std::vector<std::string>& groups) {
        play("launch CarsSell step 100000 \n wait 2");
        for (size_t done = 0; done < groups.size(); ++done) {
            const std::string& group = groups[done];
            MessagePtr order = Messages::AddMessage(group);
            if (!order) throw ScriptFailure("no order " + group + " can be made now");
            order->BgIndex = photoPlaces[done % std::size(photoPlaces)];
            read(group);
            Messages::deleteMessage(order);
        }
        printCosts();
        std::printf("at most %d MB\n", megabytesInUse());
    }

private:
    void read(const std::string& group) {
        playAs("list", "tap MessageBtn \n wait 1");
        playAs("opening", "tap " + group + "/ViewBtn \n wait 3");
        playAs("lines", "play chat answers 0");
        playAs("scrolling", "drag 384 400 384 900 in 0.5 \n wait 1 \n drag 384 900 384 400 in 0.5 \n wait 1");
        playAs("leaving", "back \n tap YesBtn \n wait 1 \n back \n wait gone ComDialogPopup \n wait 1");
    }

    void playAs(const std::string& name, const std::string& lines) {
        phase = name;
        play(lines);
    }

    std::string phaseNow() const override { return phase; }

    std::string phase;
};

const Command bench("--bench-chat", "reads chats with photos, or the named ones, and prints what their frames cost",
                    [](const Options& options) {
                        ChatBench(options).run(options.arguments.empty() ? usualChats : options.arguments);
                        return 0;
                    });
}
