#include "tests/support/BootedColony.h"

#include "tests/support/OtherValues.h"
#include "tests/support/SmallColony.h"

#include <algorithm>
#include <stdexcept>

namespace Vantreth
{
BootedColony::BootedColony(const std::filesystem::path& place) : PlayedGame(1'700'000'000, place)
{
    Step = 0.05;
    Enter("ada");
}

VantrethGame& BootedColony::Open()
{
    VantrethGame& game = SmallColony::CreateRoot();
    SmallColony::Boot(game);
    if (!Until([&] { return game.BootstrapComplete(); }, 1)) throw std::runtime_error("The colony does not open.");
    return game;
}

VantrethGame& BootedColony::Reopen()
{
    End();
    return Open();
}

std::string BootedColony::Loses(const std::vector<std::string>& fields,
                                const std::function<void(VantrethGame& game)>& change)
{
    const auto save = [](VantrethGame& game) {
        if (!game.SaveNow()) throw std::runtime_error(Service::LastFailureReason());
        return *Saved();
    };
    VantrethGame& game = Reopen();
    const VantrethSaveData before = save(game);
    change(game);
    const VantrethSaveData left = save(game);
    const VantrethSaveData found = save(Reopen());

    std::string answer;
    for (const std::string& name : fields)
    {
        const auto all = VantrethSaveData::JsonFields();
        const auto field = std::ranges::find(all, name, &JsonField::Name);
        if (field == all.end()) throw std::runtime_error("A saved colony has no " + name + ".");
        const std::string text = TextOf(*field, left);
        if (text == TextOf(*field, before)) answer += name + " was never changed. ";
        if (text != TextOf(*field, found)) answer += name + " was " + text + " and is " + TextOf(*field, found) + ". ";
    }
    return answer;
}
}
