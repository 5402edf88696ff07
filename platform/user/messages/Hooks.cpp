#include "Hooks.h"

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

namespace {

struct THook {
    int Id;
    std::shared_ptr<const THookFunction> Function; // outlives its removal while it runs
};

std::array<std::vector<THook>, 3>& Hooks() {
    static std::array<std::vector<THook>, 3> hooks;
    return hooks;
}

} // namespace

int SetHook(THookPoint point, THookFunction function) {
    static int lastId = 0;
    Hooks()[int(point)].push_back({++lastId, std::make_shared<const THookFunction>(std::move(function))});
    return lastId;
}

void RemoveHook(int hook) {
    for (auto& hooks : Hooks())
        std::erase_if(hooks, [hook](const THook& h) { return h.Id == hook; });
}

bool HooksDiscard(THookPoint point, HWND window, TMessage& message) {
    const auto& hooks = Hooks()[int(point)];
    for (size_t i = hooks.size(); i-- > 0;) {
        if (i >= hooks.size()) // some were removed meanwhile
            continue;
        const auto function = hooks[i].Function;
        if ((*function)(window, message))
            return true;
    }
    return false;
}
