/*
 * Checks the item and equipment managers, which are filled from small tables, and the text
 * splitter ParseString. The item manager joins two sources: rows from the table, and amounts from
 * messages that may come before the row exists. The equipment managers look rows up by several
 * keys, and what they give for a missing one differs between 0, an empty list and a null pointer.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Package.h"
#include "records/Shops.pb.h"
#include "systems/EventIds.h"
#include "systems/EventSystem.h"
#include "tables/EquipTables.h"
#include "tables/ItemTables.h"
#include "tables/ParseString.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

// Writes a full item row in which the fields that the tests sort, filter or parse can be chosen.
// The 0 before the last field must stay, as a row with nothing in column 16 is refused.
static std::string item(int id, int type, int sort, int funcType, const std::string& parameter = "0") {
    return std::to_string(id) + "\tname\t3\t" + std::to_string(type) + "\t" + std::to_string(sort) + "\t" +
           std::to_string(funcType) + "\t" + parameter + "\t0\t1\t10\t5\ta.png\tb.png\ttext\t\t0\t-1";
}

// At file scope because the event handler below is a lambda without a capture.
static int changes = 0;

class Items : public testing::Test {
protected:
    Items() : package("items") {
        events.Init();
        // The counter outlives the fixture, so without this a test would start with the count of
        // the one before.
        changes = 0;
        events.RegisterEventHandler(
            EventId::kItemAmountsChanged, [](int, const std::string&, EventParams&) { changes++; }, "");
        package.table("item",
                      {item(5, 1, 2, 10, "500,20"), item(3, 2, 1, 0), item(4, 1, 2, 10), item(7, 1, 1, 0)});
        EXPECT_EQ(items.Init(), 1);
    }
    // Sends the amounts as one message, so the whole list should raise a single event, however
    // many items it names.
    void update(std::initializer_list<std::pair<int, int>> amounts) {
        google::protobuf::RepeatedPtrField<PB_Item> list;
        for (auto [id, amount] : amounts) {
            PB_Item* item = list.Add();
            item->set_templateid(id);
            item->set_amount(amount);
        }
        items.UpdateItemAmount(list);
    }
    static std::vector<int> ids(const std::vector<const ItemData*>& list) {
        std::vector<int> ids;
        for (const ItemData* item : list)
            ids.push_back(item->m_nId);
        return ids;
    }

    Package package;
    EventSystem events;
    ItemDataManager items{false, false};
};

TEST_F(Items, AmountsAreKeptBesideTheTable) {
    update({{5, 2}, {99, 4}, {4, -1}, {3, 8}, {7, 0}});
    EXPECT_EQ(changes, 1);
    // Type 0 stands for no filter. Item 7 has the amount 0 and isn't held, item 99 has no row yet,
    // and the -1 of item 4 still counts as held.
    EXPECT_THAT(ids(items.GetItemByType(0)), ElementsAre(3, 4, 5));
    EXPECT_THAT(ids(items.GetItemByType(1)), ElementsAre(4, 5));
    EXPECT_EQ(items.GetItemKindAmount(), 3);
    EXPECT_EQ(items.GetItemAmount(4), -1);
    EXPECT_EQ(items.GetItemAmount(7), 0);

    // An update brings the item that the server has already given.
    package.table("item", {item(5, 1, 1, 0), item(99, 1, 2, 0)});
    ASSERT_EQ(items.Reload(), 1);
    // Item 99 now has a row, and the 4 from the first message is found again. An amount that was
    // dropped for lack of a row would be lost here.
    EXPECT_THAT(ids(items.GetItemByType(0)), ElementsAre(5, 99));

    PB_Item one;
    one.set_templateid(5);
    one.set_amount(1);
    items.UpdateItemAmount(one);
    // The message for one item raises the event as well. The count went from 1 to 2, so loading
    // the table again raised none.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(items.GetItemAmount(5), 1);
    items.ResetData();
    EXPECT_EQ(items.GetItemKindAmount(), 0);
}

TEST_F(Items, Rows) {
    // The field is "500,20", and the number ends at the comma.
    EXPECT_EQ(items.GetItemById(5)->m_nUseParameter, 500);
    EXPECT_EQ(items.GetItemById(6), nullptr);
    EXPECT_THAT(ids(items.GetItemByFuncType(10)), ElementsAre(4, 5));  // whether he has them or not

    package.table("item", {"1\tname\t3\t1\t1\t1\t0\t0\t1\t10\t5\ta.png\tb.png\ttext\t\t\t"});
    // The row ends in empty fields, and column 16 is the one that must hold a number. The last
    // column may be empty.
    EXPECT_EQ(items.Reload(), 0);
    EXPECT_THAT(items.GetErrors(), ElementsAre(HasSubstr("column 16")));

    package.table("item_link", {"1\t7|1001;3|-1;5|Daily gift;9"});
    TDataManager<ItemLinkData> links(false, false);
    ASSERT_EQ(links.Init(), 1);
    std::vector<std::pair<int, std::string>> ways;
    for (const _ITEM_LINK_& link : links.GetDataByID(1)->m_vecLink)
        ways.emplace_back(link.m_nFunctionId, link.m_strParameter);
    // The parameter is empty both where the table has -1 and where it has none, as with the 9, so
    // the two can't be told apart later.
    EXPECT_THAT(ways, ElementsAre(Pair(7, "1001"), Pair(3, ""), Pair(5, "Daily gift"), Pair(9, "")));
}

TEST(Equipment, LevelsForgingAndRefining) {
    Package package("equipment");
    package.table("equipment",
                  {"1\tSword\tx\tsword.png\t3\t12\ta\t1\t100\t0\t20\t30\t-5\t0\t0.5\t0\t0\t0\t0"});
    TDataManager<EquipData> equipment(false, false);
    ASSERT_EQ(equipment.Init(), 1);
    // Starts with a value to show that AddTo adds to what is there.
    std::map<int, double> sum = {{3, 1}};
    equipment.GetDataByID(1)->m_Properties.AddTo(sum);
    // Property 3 is the 1 from above plus 30. The fields with 0 and the one with -5 leave no entry
    // in the sum.
    EXPECT_THAT(sum, ElementsAre(Pair(1, 100), Pair(3, 31), Pair(4, 20), Pair(7, 0.5)));

    package.table("equipment_level_up_consume",
                  {"5\t1\t1\t2\t3\t4\t5\t6\t7", "5\t2\t10\t20\t30\t40\t50\t60\t70"});
    EquipLevelUpConsumeDataManager costs(false, false);
    ASSERT_EQ(costs.Init(), 1);
    // The quality picks one of the seven amounts in a row, so 3 gives 30. A quality of 0 or 8 and
    // a missing row give 0, which looks the same as a step that costs nothing.
    for (auto [level, type, quality, gold] :
         {std::tuple(5, 2, 3, 30), {5, 2, 8, 0}, {5, 2, 0, 0}, {5, 3, 1, 0}, {6, 2, 3, 0}})
        EXPECT_EQ(costs.GetCostByLTQ(level, type, quality), gold);

    const std::string properties = "\t1\t0\t0\t0\t0\t0\t0\t0\t0\t0\t0";
    package.table("equipment_level_up", {"1\t1" + properties, "1\t2" + properties, "1\t3" + properties});
    EquipLevelUpDataManager levels(false, false);
    ASSERT_EQ(levels.Init(), 1);
    // Takes the level that has been reached and gives the row of the next one: 0 leads to level 1
    // and 2 to level 3. At level 3 no row follows, and the pointer is null.
    EXPECT_EQ(levels.GetCostByIL(1, 0)->m_nLevel, 1);
    EXPECT_EQ(levels.GetCostByIL(1, 2)->m_nLevel, 3);
    EXPECT_EQ(levels.GetCostByIL(1, 3), nullptr);
    EXPECT_THAT(levels.GetDataById(2), IsEmpty());

    package.table("equipment_forge_level_up",
                  {"1\t1\t11;12\t5\t100" + properties, "1\t2\t\t\t200" + properties});
    EquipForgeLevelUpDataManager forging(false, false);
    ASSERT_EQ(forging.Init(), 1);
    // The items 11;12 and the amounts 5 are paired by position. Item 12 has no amount beside it
    // and gets 0. The reference points into the row of the manager, so it must not be used after
    // loading again.
    const std::vector<GoodsItem>& cost = forging.GetDataByID_ForgetLevel(1, 1)->m_vecCost;
    ASSERT_EQ(cost.size(), 2u);
    EXPECT_EQ(cost[0].m_nType, 6);
    EXPECT_EQ(cost[0].m_llAmount, 5);
    EXPECT_EQ(cost[1].m_llValue, 12);
    EXPECT_EQ(cost[1].m_llAmount, 0);
    // A row without items is still found. It differs from a missing row, which gives a null
    // pointer.
    EXPECT_THAT(forging.GetDataByID_ForgetLevel(1, 2)->m_vecCost, IsEmpty());
    EXPECT_EQ(forging.GetDataByID_ForgetLevel(1, 3), nullptr);

    package.table("equipment_refine_level_up", {"1\t1\t2\t3\t100\t11\t5\t1\t1\t0" + properties,
                                                "1\t9\t2\t3\t900\t11\t5\t1\t1\t0" + properties});
    EquipRefiningDataManager refining(false, false);
    ASSERT_EQ(refining.Init(), 1);
    // Both rows have 1, 2 and 3 in the first, third and fourth columns, and the answer is the 100
    // of the first one.
    EXPECT_EQ(refining.GetDataById(1, 2, 3)->m_nGold, 100);
    EXPECT_EQ(refining.GetDataById(9, 2, 3), nullptr);
    // The 9 comes from the second row, which counts for the maximum although the lookups above
    // don't reach it.
    EXPECT_EQ(refining.GetMaxRefiningLevel(), 9);
    package.table("equipment_refine_level_up", {});
    refining.Reload();
    // The maximum is found anew with each loading. Kept from before, it would promise a level that
    // no longer has a row.
    EXPECT_EQ(refining.GetMaxRefiningLevel(), 0);
}

TEST(ParseString, Pieces) {
    const struct {
        const char* text;
        std::vector<int> numbers;
        std::vector<std::string> words;
    } cases[] = {
        {"", {}, {}},
        {"5;", {5}, {"5"}},
        {";5;", {0, 5}, {"", "5"}},
        {"5; 6 7", {5, 6}, {"5", "6"}},
        {"x;5x", {0, 5}, {"x", "5x"}},
    };
    for (const auto& test : cases) {
        // Both lists start with old content, which must be gone afterwards, also for the empty
        // text.
        std::vector<int> numbers = {99};
        std::vector<std::string> words = {"old"};
        utilityFun::ParseString<int>(test.text, ";", numbers);
        utilityFun::ParseString<std::string>(test.text, ";", words);
        EXPECT_EQ(numbers, test.numbers) << test.text;
        EXPECT_EQ(words, test.words) << test.text;
    }
    std::vector<float> positions;
    // The comma and the space are one separator of two characters. Splitting at either of them
    // would leave an empty piece between them.
    utilityFun::ParseString<float>("1.5, 2", ", ", positions);
    EXPECT_THAT(positions, ElementsAre(1.5f, 2));
}
