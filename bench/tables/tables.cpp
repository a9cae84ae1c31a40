// Loading tables with 200,000 rows in all, beside a bare loop that reads the same files and splits them at
// tabs; and finding rows by id.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <filesystem>
#include <random>

#include "engine/Files.h"
#include "tables/GrowthTables.h"
#include "tables/HeroTables.h"
#include "tables/JourneyTables.h"
#include "tables/MediaTables.h"
#include "tables/MissionTables.h"
#include "tables/ScreenTables.h"
#include "tables/TeamBossTables.h"
#include "tests/TestPaths.h"

namespace {

struct Sample {
    const Table& table;
    const char* row;  // behind the id
    std::unique_ptr<IDataManager> manager;
    // The manager is held by its base class, which doesn't tell the type of the row; this function
    // still knows it.
    void (*askForAllRows)(IDataManager& manager);
};

// The lambda captures nothing, so it fits a plain function pointer. Its cast holds because the
// manager beside it is made for the same T. It asks for positions from 0 upwards until there is no
// row.
template <class T>
Sample sample(const char* row) {
    return {T::table(), row, std::make_unique<TDataManager<T>>(false, false), [](IDataManager& manager) {
                unsigned int i = 0;
                while (static_cast<TDataManager<T>&>(manager).GetDataByPos(i))
                    i++;
            }};
}

// Ten tables of 20,000 rows each, long and short ones, written once.
std::vector<Sample>& samples() {
    // Filled by the first call; later ones return the same tables, so all benchmarks here share
    // the files and the managers.
    static std::vector<Sample> samples;
    if (!samples.empty()) return samples;
    // Files in memory that the process already has: fresh pages for each of them would cost more than all
    // else.
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    samples.push_back(sample<HeroLevelUp>("\t12500\t8400"));
    samples.push_back(sample<SkillLevelUpExpend>("\t1200\t1500\t2400\t3600"));
    samples.push_back(sample<EffectData>("\t3\t0\tfire/explosion_large.json\t1.25\t1\texplosion"));
    samples.push_back(
        sample<DialogueData>("\t412\tMira\tportrait/mira.png\tThe bridge is gone. We take the long way "
                             "round, and we take it quietly.\t1\t0\t-1"));
    samples.push_back(
        sample<AchievementData>("\t7\tFirst steps\tWin 20 battles on the journey\t20\t\t\t\t"
                                "1|0|5000;2|0|50;6|911|3"));
    samples.push_back(
        sample<JourneyPointEvent>("\t-1\t1037\t-1\t0.5\t1010101;1010102;1010103\t2;2;2\t"
                                  "1400,260;1450,300;1500,340\t1;1;1\t-1"));
    samples.push_back(
        sample<BossMonsterRewardData>("\t3\t2010101\ticon/boss_3.png\t8|0|10\t8|0|30\t8|0|45\t8|0|100\t"
                                      "8|0|20\t0\t6|2521|1;2|0|100"));
    samples.push_back(
        sample<SkeletonData>("\tskeleton/knight.json\tskeleton/humans.atlas\tskeleton/humans.png"));
    samples.push_back(
        sample<HeroItemData>("\tMira\t3\t12\t2\t4\t21\t1."
                             "1\t500\t21\t30\t1200\t90\t40\t20\t35\t5\t5\t8\t2\t3\t1\t0.9\t120\t210\t211\t212"
                             "\t213\t214\t0;1\t0;0;2\tmira\tAn archer who never "
                             "sleeps.\ta.png|b.png\t3\t\t400\t80\t20,5.5\t600\t21\t1"));
    samples.push_back(sample<JourneySingleData>(
        "\tAmbush\ticon.png\tA narrow "
        "valley\t3\t1\t0\t100,200;110,210\t2\t31\t0.8\t\t3\t180\t60\t6\t900\t101,2;102,1"
        "\t4\t12\t1\tBeat 12 "
        "enemies\t%d/12\t0\t0\t2|0|100\t1|0|50\t0\t6|11|1\t300,200\ta.png\tb.png\tc.png\t1,1;2,2"
        "\t\t1;3\t11;12\t900|300|5;1200|300|6\t-1\t-1\t4\t0"));

    std::string folder = std::string(testpaths::kOutput) + "/bench-tables/";
    std::filesystem::create_directories(folder + "ql_resource/data");
    // The files are written under this folder and read by table.path() alone, so the root must be
    // the same folder.
    engine::Files::get().setPackageRoot(folder);
    for (const Sample& sample : samples) {
        std::string text = sample.table.header() + "\r\n";
        // The id is put before the common rest, which begins with a tab: the first table gets 1,
        // 12500, 8400, then 2, 12500, 8400. Ids run from 1 to 20,000 without gaps.
        for (int id = 1; id <= 20000; id++)
            text += std::to_string(id) + sample.row + "\r\n";
        engine::Files::write(folder + sample.table.path(), text);
    }
    return samples;
}

void bareLoop(benchmark::State& state) {
    // Writes the files before the clock runs.
    samples();
    for (auto _ : state) {
        for (const Sample& sample : samples()) {
            std::string text = *engine::Files::get().read(sample.table.path());
            std::vector<std::string_view> fields;
            size_t count = 0;
            const char* field = text.data();
            // By reference, since the address of c serves as the position in the text.
            for (const char& c : text) {
                // A tab or a line end closes a field, and only a line end closes the row. The
                // first row of the first table gives three fields, the last of them "8400" with
                // the carriage return still on it.
                if (c != '\t' && c != '\n') continue;
                // Only a view into the text, nothing is copied; text must outlive it.
                fields.emplace_back(field, &c - field);
                field = &c + 1;
                if (c != '\n') continue;
                count += fields.size();
                // Keeps its memory, so the vector stops allocating once it has held the longest
                // row.
                fields.clear();
            }
            benchmark::DoNotOptimize(count);
        }
    }
}
BENCHMARK(bareLoop)->Unit(benchmark::kMillisecond);

void tables(benchmark::State& state) {
    for (auto _ : state)
        for (Sample& sample : samples())
            if (!sample.manager->Reload()) state.SkipWithError(sample.manager->GetErrors()[0].c_str());
}
BENCHMARK(tables)->Unit(benchmark::kMillisecond);

// The game asks for few of its rows; this is what all would cost.
void tablesAndAllRows(benchmark::State& state) {
    for (auto _ : state) {
        for (Sample& sample : samples()) {
            // Each turn starts from the file again, so loading is part of the time as well.
            sample.manager->Reload();
            sample.askForAllRows(*sample.manager);
        }
    }
    // Done after the loop, so that clearing isn't measured.
    for (Sample& sample : samples())
        sample.manager->Destroy();
}
BENCHMARK(tablesAndAllRows)->Unit(benchmark::kMillisecond);

// 20,000 rows, asked for in no order.
void find(benchmark::State& state, int gap) {
    IdIndex index;
    std::vector<int> ids;
    for (int i = 0; i < 20000; i++) {
        // With a gap of 1 the rest is 0 and the id is i. With 100, i = 3 gives 300 + 23757 % 100 =
        // 357. Each id stays within its own stretch of the gap's length, so ids rise and none
        // comes twice.
        ids.push_back(i * gap + (i * 7919 % gap));
        index.add(ids.back(), "", 0);
    }
    // Comes after the last add and before the first find.
    index.finish();
    // Shuffled only after adding, so the index gets its ids in rising order. The generator has its
    // default seed, so the order is the same in each run.
    std::shuffle(ids.begin(), ids.end(), std::minstd_rand());
    size_t next = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(index.find(ids[next]));
        // A comparison instead of a division, which would weigh on so short a loop.
        if (++next == ids.size()) next = 0;
    }
}
BENCHMARK_CAPTURE(find, idsWithoutGaps, 1);
// Ids spread up to 1,999,981, where the case above has 0 to 19,999.
BENCHMARK_CAPTURE(find, idsWithGaps, 100);

}  // namespace
