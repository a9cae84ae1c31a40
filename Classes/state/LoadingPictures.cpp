/*
 * Picks a loading picture at random from all the server's entries that are open now, and falls
 * back on a table of defaults if they yield none.
 */
#include "state/LoadingPictures.h"

#include "engine/Files.h"
#include "records/Player.pb.h"
#include "systems/TimeSystem.h"
#include "tables/ScreenTables.h"

static constexpr char kFolder[] = "ql_resource/image/loading/";

void LoadingPictures::LoadPlayer(const PB_Player& player) {
    // The times are divided by 1000 because getLoadingPic compares them with the current second.
    for (const PB_LoadingPic& entry : player.logicparam().loadingpics())
        m_schedule.push_back(
            {entry.opentime() / 1000, entry.closetime() / 1000, {entry.pics().begin(), entry.pics().end()}});
}

std::string LoadingPictures::getLoadingPic() {
    const long long now = TimeSystem::GetCurrentSecond();
    std::vector<std::string> names;
    // An entry counts from its opening second up to, but not including, its closing second.
    for (const Scheduled& entry : m_pMySelf ? m_pMySelf->m_schedule : std::vector<Scheduled>())
        if (entry.openTime <= now && now < entry.closeTime)
            for (const std::string& name : entry.pictures)
                if (engine::Files::isSafeName(name)) names.push_back(name);

    const auto* defaults = TDataManager<LoadingConfigData>::m_pMySelf;
    // Reads the table from its end and stops at the first default row that has pictures, so later
    // rows win.
    for (unsigned i = 0; names.empty() && defaults && i < defaults->GetDataNumber(); ++i) {
        const LoadingConfigData* row = defaults->GetDataByIndex(defaults->GetDataNumber() - 1 - i);
        if (row->m_nKind == LoadingConfigData::kDefault) names = row->m_vecPicture;
    }
    return names.empty() ? "" : kFolder + names[size_t(lrand48()) % names.size()];
}
