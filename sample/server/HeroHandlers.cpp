/*
 * Trains skills, raises heroes, calls them for tickets, takes them apart again and keeps the
 * comments on them. A handler that has a price finds the hero or the table row, refuses if
 * something is missing, takes the price, changes the record, and then refreshes what depends on it
 * and tells the changes in the reply. lessonsOf and priceOf serve both training and farewellOf,
 * which adds up what a hero has cost, so whoever changes prices there changes what a hero gives
 * back too.
 */
#include <algorithm>

#include "messages/Heroes.pb.h"
#include "messages/Skills.pb.h"
#include "records/Shops.pb.h"
#include "sample/server/Heroes.h"
#include "sample/server/Tables.h"

static const char kNoHero[] = "Nobody of that name works here.";

static int levelOf(const PB_Hero& hero) {
    return int(valueOf(hero.heroproperties(), PB_HeroProperty::level));
}

// Skills

// A skill that can be trained: which column has its price, and how far it goes.
struct Lesson {
    // `column` counts from 1 and is the number in the name of the price column. `mostLevel` may be
    // below 1, and then nothing can be trained.
    int skillId, column, mostLevel;
};

// Those that are open, in the order in which the player sees them.
static std::vector<Lesson> lessonsOf(const Player& player, const PB_Hero& hero) {
    std::vector<Lesson> lessons;
    const int level = levelOf(hero),
              promotion = int(valueOf(hero.heroproperties(), PB_HeroProperty::advLevel));
    if (hero.heroid() == player.record.mainhero()) {
        const TableRow& role = tableRow("role", {{"heroId", hero.herotemplateid()}});
        const std::vector<int> skills = role.numbers("skillId"), opened = role.numbers("skillOpenAdvance");
        // The two lists go in pairs, so the shorter one sets the end. Skills that aren't open are
        // skipped but counted: with `opened` at 0, 3 and 1 and a promotion of 1, the columns are 1
        // and 3.
        for (size_t i = 0; i < std::min(skills.size(), opened.size()); i++)
            if (opened[i] <= promotion) lessons.push_back({skills[i], int(i) + 1, level});
        return lessons;
    }
    const struct {
        const char* skill;
        int promotion, behind;  // from which one on, and how many levels less than his own
    } places[] = {{"roleSkillId", 0, 0}, {"skillId2", 1, 0}, {"skillId3", 4, 20}, {"skillId4", 8, 40}};
    const TableRow& row = tableRow("hero", hero.herotemplateid());
    // A hero of level 50 with promotion 4 gets the first two skills up to 50 and the third up to
    // 30; the fourth waits for promotion 8 and would then go to 10.
    for (int i = 0; i < 4; i++)
        if (places[i].promotion <= promotion)
            lessons.push_back({row.number(places[i].skill), i + 1, level - places[i].behind});
    return lessons;
}

static int priceOf(const Player& player, const PB_Hero& hero, const Lesson& lesson, int level) {
    const bool isLead = hero.heroid() == player.record.mainhero();
    // The row is the level he has, not the one he gets: going from 7 to 8 in column 3 costs
    // `gold3` of row 7.
    return tableRow(isLead ? "skill_levelup_expend_player" : "skill_levelup_expend", level)
        .number("gold" + std::to_string(lesson.column));
}

// He knows every skill that is open, if only a little.
static PB_HeroSkill& skillOf(PB_Hero& hero, int skillId) {
    PB_HeroSkill* skill = findIn(hero.mutable_skills(), &PB_HeroSkill::skilltemplateid, skillId);
    if (skill) return *skill;
    // It is stored even if no training follows. Level 1 costs nothing, which is why farewellOf
    // counts prices from there on.
    skill = hero.add_skills();
    skill->set_skilltemplateid(skillId);
    skill->set_level(1);
    return *skill;
}

// Paid level by level, as far as it goes and the gold lasts. Answers how many they were.
template <class Reply>
static int practise(Player& player, PB_Hero& hero, const Lesson& lesson, int levels, Reply& reply) {
    PB_HeroSkill& skill = skillOf(hero, lesson.skillId);
    int done = 0;
    // Each step costs the price of the level reached so far. From 8 with a `mostLevel` of 10, five
    // levels asked for end after two, paid by rows 8 and 9.
    for (; done < levels && skill.level() < lesson.mostLevel; done++) {
        if (!player.pay(PB_RoleProperty::gold, priceOf(player, hero, lesson, skill.level()),
                        reply.mutable_roleproperties()))
            break;
        skill.set_level(skill.level() + 1);
    }
    if (done == 0) return 0;
    reply.mutable_heropropertynotify()->set_heroid(hero.heroid());
    refresh(player, hero, reply.mutable_heropropertynotify()->mutable_herochangedproperties(),
            reply.mutable_roleproperties());
    return done;
}

static void onRaiseSkill(Player& player, const CS21501& request, SC21502& reply) {
    PB_Hero* hero = findHero(player, request.heroid());
    const std::vector<Lesson> lessons = hero ? lessonsOf(player, *hero) : std::vector<Lesson>();
    auto lesson = std::find_if(lessons.begin(), lessons.end(), [&request](const Lesson& open) {
        return open.skillId == request.skilltemplateid();
    });
    if (lesson == lessons.end()) {
        player.refuse(hero ? "That skill isn't open yet." : kNoHero);
        return;
    }
    if (practise(player, *hero, *lesson, 1, reply) == 0) {
        // Zero has two causes: the gold is out, where `pay` has given the refusal already, or the
        // skill is as far as it goes.
        if (player.refusal.empty()) player.refuse("A skill can't be ahead of its hero.");
        return;
    }
    reply.set_heroid(hero->heroid());
    reply.set_skilltemplateid(request.skilltemplateid());
    reply.set_level(skillOf(*hero, request.skilltemplateid()).level());
}

static void onRaiseAllSkills(Player& player, const CS21505& request, SC21506& reply) {
    PB_Hero* hero = findHero(player, request.heroid());
    if (!hero) {
        player.refuse(kNoHero);
        return;
    }
    reply.set_heroid(hero->heroid());
    // `mostLevel` is more than enough steps, for practise stops there itself. Skills seen first
    // take the gold first, and a later, cheaper one may still get what is left.
    for (const Lesson& lesson : lessonsOf(player, *hero))
        if (practise(player, *hero, lesson, lesson.mostLevel, reply) > 0)
            *reply.add_skills() = skillOf(*hero, lesson.skillId);
    if (reply.skills_size() > 0) player.refusal.clear();  // it went as far as the gold did
}

static void onSkillGroup(Player& player, const CS21503& request, SC21504& reply) {
    PB_Hero* lead = findHero(player, player.record.mainhero());
    if (!lead) return;
    const int id = request.skillgroup().groupid();
    PB_SkillGroup* group = findIn(lead->mutable_skillgroups(), &PB_SkillGroup::groupid, id);
    // A new group takes its id from the request in the copy below, so it is found next time.
    if (!group) group = lead->add_skillgroups();
    *group = request.skillgroup();
    if (request.has_currskillgroupid()) lead->set_currskillgroupid(request.currskillgroupid());
    *reply.mutable_skillgroup() = *group;
    reply.set_currskillgroupid(lead->currskillgroupid());
}

// Stars and promotions

static void onRaiseHero(Player& player, const CS21901& request, SC21902& reply) {
    PB_Hero* hero = findHero(player, request.heroid());
    if (!hero) {
        player.refuse(kNoHero);
        return;
    }
    const bool isStar = request.ope() == HeroOperation::star_level_up;
    const HeroProperty type = isStar ? PB_HeroProperty::starLevel : PB_HeroProperty::advLevel;
    // Where he stands now is the key of the row that leads on: at star 2 the row of star 2 is paid
    // and he gets star 3.
    const int step = int(valueOf(hero->heroproperties(), type));
    const int id = hero->herotemplateid();
    const TableRow& row = isStar ? tableRow("hero_star_level_up", {{"heroId", id}, {"star", step}})
                                 : tableRow("hero_adv_level_up", {{"heroId", id}, {"advanceLevel", step}});
    // Stars take one kind of item, the hero's own fragments, promotions a list. Both become lists
    // here so that the loops below serve either.
    std::vector<int> items =
        isStar ? std::vector<int>{tableRow("hero", id).number("soulId")} : row.numbers("itemId");
    std::vector<int> counts = isStar ? std::vector<int>{row.number("fragments")} : row.numbers("itemCount");
    const TableRow& most = tableRow("hero_max_level", 1);
    // `empty` has to be asked before `items[0]`. The limit comes from one row for all heroes;
    // `needLevel` is compared with the hero's own level, not the player's.
    if (!row || step >= most.number(isStar ? "maxStar" : "maxAdvance") || items.size() != counts.size() ||
        items.empty() || items[0] <= 0 || levelOf(*hero) < row.number("needLevel")) {
        player.refuse("There is no rising any further now.");
        return;
    }
    // All items are counted before one is taken, and gold is the last thing that can fail; after
    // that the items go without another test.
    for (size_t i = 0; i < items.size(); i++) {
        if (player.ownedOf(items[i]) >= counts[i]) continue;
        player.refuse("Something is missing for that.");
        return;
    }
    if (!player.pay(PB_RoleProperty::gold, row.number("gold"), reply.mutable_roleproperties())) return;
    for (size_t i = 0; i < items.size(); i++)
        *reply.add_changeditems() = player.changeItem(items[i], -counts[i]);
    setValue(hero->mutable_heroproperties(), type, step + 1);
    setValue(reply.mutable_heroproperties(), type, step + 1);
    refresh(player, *hero, reply.mutable_heroproperties(), reply.mutable_roleproperties());
    refreshAll(player, reply.mutable_heropropertynotify(), reply.mutable_roleproperties());
    reply.set_ope(request.ope());
    reply.set_heroid(hero->heroid());
}

// Tickets call heroes, and become something else

static void onCallHero(Player& player, const CS21903& request, SC21904& reply) {
    const TableRow& hero = tableRow("hero", request.herotemplateid());
    const int tickets = hero.number("soulCount");
    // One hero of each kind: who has him already can't call him again, however many fragments he
    // holds.
    if (hero.number("callable") == 0 || findHeroOfTemplate(player, request.herotemplateid()) ||
        player.ownedOf(hero.number("soulId")) < tickets) {
        player.refuse("That takes more fragments.");
        return;
    }
    *reply.mutable_changeditem() = player.changeItem(hero.number("soulId"), -tickets);
    *reply.mutable_newhero() = welcome(player, request.herotemplateid());
    Player::Properties power;  // the next heartbeat tells it
    refreshAll(player, reply.mutable_heropropertynotify(), &power);
}

template <class Items>
static int takeTickets(Player& player, const Items& items, PB_RewardsResult* result, bool worth) {
    int sum = 0;
    // Everything is tested before anything is taken, so one bad entry costs nothing. An amount
    // below 1 must not pass: taking away -3 would add 3.
    for (const PB_Item& item : items)
        if (item.amount() <= 0 || player.ownedOf(item.templateid()) < item.amount() ||
            tableRow("item", item.templateid()).number("type") != 1) {
            player.refuse("You don't have that many.");
            return 0;
        }
    for (const PB_Item& item : items) {
        *result->add_addeditems() = player.changeItem(item.templateid(), -item.amount());
        // Three tickets with a `fragmentEnergy` of 10 each make 30 if their worth is asked for,
        // else 3.
        sum += item.amount() * (worth ? tableRow("item", item.templateid()).number("fragmentEnergy") : 1);
    }
    return sum;
}

static void onCompound(Player& player, const CS21905& request, SC21906& reply) {
    const TableRow& row = tableRow("hero_compose", request.quility());
    long long offered = 0;
    for (const PB_Item& item : request.composeitems())
        offered += item.amount();
    if (!row || offered < row.number("fragments")) {
        player.refuse("That isn't enough for anybody.");
        return;
    }
    PB_RewardsResult& result = *reply.mutable_composedresult();
    // Gold is only looked at here and paid after the tickets are gone; paid first, it would be
    // lost if takeTickets refused.
    if (player.amountOf(PB_RoleProperty::gold) < row.number("gold")) {
        player.refuse("You can't pay for that.");
        return;
    }
    takeTickets(player, request.composeitems(), &result, false);
    if (!player.refusal.empty()) return;
    player.pay(PB_RoleProperty::gold, row.number("gold"), result.mutable_roleproperties());
    std::vector<int> heroes;
    for (const TableRow& hero : tableRows("hero"))
        if (hero.number("callable") && hero.number("quality") == request.quility())
            heroes.push_back(hero.number("id"));
    const int chosen = heroes[player.random(int(heroes.size()))];
    reply.set_newherotemplateid(chosen);
    // Before he is given: afterwards the player would have him in any case.
    reply.set_isconverttoitems(findHeroOfTemplate(player, chosen) != nullptr);
    player.give(makeReward(PB_Reward::hero, 1, chosen), &result);
}

static void onConvert(Player& player, const CS21911& request, SC21912& reply) {
    const int coins = takeTickets(player, request.convertitems(), reply.mutable_convertresult(), true);
    if (!player.refusal.empty()) return;
    *reply.add_rewards() = makeReward(PB_Reward::hero_coin, coins);
    player.give(reply.rewards(0), reply.mutable_convertresult());
}

// Who leaves gives back what was spent: fragments, gold, hardware and stories. For most VIP levels a part is
// lost.
static std::vector<PB_Reward> farewellOf(Player& player, const PB_Hero& hero) {
    const int id = hero.herotemplateid();
    const TableRow& row = tableRow("hero", id);
    auto state = [&hero](HeroProperty type) { return int(valueOf(hero.heroproperties(), type)); };
    // Amounts are summed up by item and as fractions, so that rounding happens once, at the end.
    std::map<int, double> items = {{row.number("soulId"), row.value("soulCount")}};
    double gold = 0, experience = state(PB_HeroProperty::exp) + player.lessonsAhead[hero.heroid()];
    // Stars and levels begin at 1, promotions at 0, and the step after the last one reached isn't
    // paid for yet: star 3 returns rows 1 and 2, promotion 2 rows 0 and 1, level 5 rows 1 to 4.
    for (int star = 1; star < state(PB_HeroProperty::starLevel); star++) {
        const TableRow& step = tableRow("hero_star_level_up", {{"heroId", id}, {"star", star}});
        items[row.number("soulId")] += step.number("fragments");
        gold += step.number("gold");
    }
    for (int promotion = 0; promotion < state(PB_HeroProperty::advLevel); promotion++) {
        const TableRow& step = tableRow("hero_adv_level_up", {{"heroId", id}, {"advanceLevel", promotion}});
        const std::vector<int> materials = step.numbers("itemId"), counts = step.numbers("itemCount");
        for (size_t i = 0; i < std::min(materials.size(), counts.size()); i++)
            items[materials[i]] += counts[i];
        gold += step.number("gold");
    }
    for (int level = 1; level < levelOf(hero); level++)
        experience += tableRow("hero_level_up", level).number("heroExp");
    // Skills are matched with lessons for their price column; one at level 4 gives back the prices
    // of rows 1, 2 and 3.
    for (const Lesson& lesson : lessonsOf(player, hero))
        for (const PB_HeroSkill& skill : hero.skills())
            for (int level = 1; skill.skilltemplateid() == lesson.skillId && level < skill.level(); level++)
                gold += priceOf(player, hero, lesson, level);
    constexpr int kTallTale = 2113;
    // Experience comes back as this item: with a `useParameter` of 1000, 2500 make 2.5, of which a
    // share of 0.8 leaves 2.
    items[kTallTale] += experience / tableRow("item", kTallTale).number("useParameter");

    const double share =
        tableRow("vip", int(player.amountOf(PB_RoleProperty::vip_level))).value("decomposeBonus");
    std::vector<PB_Reward> returns;
    // What the share leaves is cut down to whole items: 7 at 0.5 make 3, while 1 makes none and is
    // left out.
    for (auto [item, amount] : items)
        if (int(amount * share) > 0)
            returns.push_back(makeReward(PB_Reward::item, int(amount * share), item));
    if (gold > 0) returns.push_back(makeReward(PB_Reward::gold, int(gold * share)));
    return returns;
}

static void onDecomposePreview(Player& player, const CS21907& request, SC21908& reply) {
    PB_Hero* hero = findHero(player, request.heroid());
    if (!hero || hero->heroid() == player.record.mainhero()) return;
    for (const PB_Reward& reward : farewellOf(player, *hero))
        *reply.add_returnstuffs() = reward;
}

static void onDecompose(Player& player, const CS21909& request, SC21910& reply) {
    for (long long id : request.heroids()) {
        PB_Hero* hero = findHero(player, id);
        if (!hero || id == player.record.mainhero()) {
            player.refuse(kNoHero);
            return;
        }
        reply.add_decomposeheroids(id);
        reply.mutable_returnequipments()->MergeFrom(hero->equipments());
        for (const PB_HeroSpar& spar : hero->spars())
            reply.add_tookoffspar(spar.sparid());
        for (const PB_Reward& reward : farewellOf(player, *hero)) {
            *reply.add_returnstuffs() = reward;
            player.give(reward, reply.mutable_decomposeresult());
        }
        // Every line-up lets him go, for a cell that names a hero no longer there would hold its
        // place for nobody. Just those where he stood are told.
        for (PB_HeroFormation& team : *player.record.mutable_formations()) {
            if (!removeFrom(team.mutable_cells(), &PB_HeroFormationCell::heroid, id)) continue;
            PB_FormationOperateResult& change = *reply.add_changedformations();
            change.set_formationtype(team.formationtype());
            change.add_recalledheroid(id);
        }
        player.lessonsAhead.erase(id);
        // Last, since `hero` points into this bag.
        removeFrom(player.record.mutable_herobag(), &PB_Hero::heroid, id);
    }
    refreshAll(player, reply.mutable_decomposeresult()->mutable_heropropertynotify(),
               reply.mutable_decomposeresult()->mutable_roleproperties());
}

// What people say about a hero: one list for everybody, to which the player adds.

static SC21914& commentsOn(Player& player, int templateId) {
    // A hero's list begins as a copy of the common one when it is first needed; what is added or
    // liked later stays with that hero.
    if (!player.findPanel(SC21914::PB_PackType, templateId))
        player.panel<SC21914>(templateId) = player.panel<SC21914>();
    return player.panel<SC21914>(templateId);
}

static void onComments(Player& player, const CS21913& request, SC21914& reply) {
    constexpr int kLatestFirst = 0;
    reply = commentsOn(player, request.herotemplateid());
    // Only the copy in the reply is sorted. Any other order is left as it is stored.
    if (request.ordertype() == kLatestFirst)
        std::stable_sort(reply.mutable_comments()->begin(), reply.mutable_comments()->end(),
                         [](const PB_HeroComment& a, const PB_HeroComment& b) { return a.id() > b.id(); });
    // The first page has all the comments, so the later ones are empty.
    if (request.pagenum() > 1) reply.clear_comments();
    reply.set_herotemplateid(request.herotemplateid());
    reply.set_ordertype(request.ordertype());
    reply.set_pagenum(request.pagenum());
    reply.set_pagesize(request.pagesize());
    // A like names only the comment, so onLikeComment needs to know whose list was opened last.
    player.commentedHero = request.herotemplateid();
}

static void onWriteComment(Player& player, const CS21915& request, SC21916& reply) {
    SC21914& list = commentsOn(player, request.herotemplateid());
    PB_HeroComment& comment = *reply.mutable_comment();
    comment.set_id(++player.lastId);
    comment.set_rolename(player.record.name());
    comment.set_rolelevel(int(player.amountOf(PB_RoleProperty::level)));
    comment.set_comment(request.comment());
    comment.set_likecount(0);
    *list.add_comments() = comment;
}

static void onLikeComment(Player& player, const CS21917& request, SC21918& reply) {
    PB_HeroComment* comment = findIn(commentsOn(player, player.commentedHero).mutable_comments(),
                                     &PB_HeroComment::id, request.commentid());
    reply.set_commentid(request.commentid());
    // An unknown comment and one liked before end alike. The error goes into this reply's own
    // fields instead of through `refuse`, which would replace the reply.
    if (!comment || comment->islike()) {
        reply.set_errorcode(1);
        reply.set_errormsg("Once is enough.");
        return;
    }
    comment->set_islike(true);
    comment->set_likecount(comment->likecount() + 1);
    reply.set_likecount(comment->likecount());
}

extern const HandlerTable kHeroHandlers = {
    handledBy(onRaiseSkill), handledBy(onRaiseAllSkills),   handledBy(onSkillGroup),
    handledBy(onRaiseHero),  handledBy(onCallHero),         handledBy(onCompound),
    handledBy(onConvert),    handledBy(onDecomposePreview), handledBy(onDecompose),
    handledBy(onComments),   handledBy(onWriteComment),     handledBy(onLikeComment),
};
