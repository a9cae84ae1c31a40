/*
 * Writes what several windows show about a hero into labels and places whose names the caller
 * gives. The functions keep no state: they read the hero, his table row and the managers, and a
 * missing hero turns into empty text, zeros or hidden pictures. showHeroSheet() is built from
 * showHeroName() and replacePicture(), so a change to either shows in every sheet.
 */
#include "windows/hero/HeroLabels.h"

#include "messages/Heroes.pb.h"
#include "state/HeroCommentDataManager.h"
#include "state/HeroData.h"
#include "state/HeroDataManager.h"
#include "systems/Requests.h"
#include "tables/HeroStepTables.h"
#include "tables/HeroTables.h"
#include "ui/Pictures.h"
#include "ui/Texts.h"
#include "windows/hero/SkillWords.h"

static void showWords(const Form& window, const std::string& label, const std::string& words, int quality) {
    window.setFittingText(label, words);
    window.setTextColor(label, qualityColor(quality));
}

void showHeroName(const Form& window, const std::string& label, const HeroData* hero) {
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    if (!model) return window.setText(label, "");
    // Without promotions nothing is added to the name, not even "+0".
    const int steps = hero->GetIntProperty(HeroProperty::AdvLevel);
    showWords(window, label, hero->GetName() + (steps ? " +" + std::to_string(steps) : ""),
              model->m_nQuality);
}

void showHeroName(const Form& window, const std::string& label, const HeroItemData* hero) {
    if (!hero) return window.setText(label, "");
    const HeroData* lead = heroes().GetMainHero();  // his model bears the player's name
    // The rows are compared by address, so this holds only for the very table row that the lead's
    // own data points to.
    const bool isLead = lead && lead->getHeroModel() == hero;
    showWords(window, label, isLead ? lead->GetName() : hero->m_strName, hero->m_nQuality);
}

void showLargeStars(engine::Node* place, int count, float step) {
    place->removeAllChildren();
    for (int i = 0; i < count; ++i) {
        engine::Sprite* star = engine::Sprite::create("ql_resource/image/common/xingxing_big.png");
        if (!star) return;
        // The row is centred on zero: with a step of 40, three stars stand at -40, 0 and 40, and
        // four at -60, -20, 20 and 60.
        star->setPosition((float(i) - float(count - 1) / 2) * step, 0);
        place->addChild(star);
    }
}

void replacePicture(const Form& window, const std::string& name, const std::string& file) {
    engine::Widget* place = window.find(name);
    place->removeAllChildren();
    place->setVisible(!file.empty());
    if (file.empty()) return;
    // A panel has no picture of its own and gets a child; any other widget has its own picture
    // exchanged.
    if (dynamic_cast<engine::Panel*>(place))
        place->addChild(engine::ImageView::create(file));
    else
        window.setImage(name, file);
}

void showHeroSheet(const Form& window, const std::string& windowName, const HeroData* hero) {
    const std::string sheet = windowName + "/info/prop/";
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    // Every number of the sheet goes through this, so a null hero gives zeros instead of a crash.
    auto value = [hero](int property) { return hero ? hero->GetIntProperty(property) : 0; };

    showHeroName(window, sheet + "name", hero);
    window.setText(sheet + "lv", value(HeroProperty::Level));
    // Zero needed experience leaves the bar empty rather than dividing by zero; 250 of 1000 fills
    // it to 25.
    const int needed = value(HeroProperty::MaxExp);
    window.setPercent(sheet + "levelprogress",
                      needed > 0 ? float(value(HeroProperty::Exp)) * 100 / float(needed) : 0);
    // The places count from 0, the properties from 1: place 0 shows property 1.
    for (int i = 0; i < 5; ++i)
        window.setText(sheet + "prop/" + std::to_string(i), value(i + 1));
    window.setText(sheet + "zizhi", model ? model->m_nAptitude : 0);
    window.setText(sheet + "fighting", value(HeroProperty::Fighting));

    replacePicture(window, sheet + "profession", model ? professionIcon(model->m_nProfession) : "");
    // Somebody with fewer than two strengths gives an empty file name for the rest, and
    // replacePicture() hides those places.
    for (size_t i = 0; i < 2; ++i)
        replacePicture(window, sheet + "feature/" + std::to_string(i + 1),
                       model && i < model->m_vecFeature.size() ? model->m_vecFeature[i] : "");
}

std::map<int, float> propertiesAtFirst(const HeroItemData& hero) {
    const HeroStarLevelUpData* star =
        HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(hero.m_nId, 1);
    // The base value plus what the row for one star adds; without such a row the base stands
    // alone.
    auto grown = [star](int base, int growth) {
        return float(base) + (star ? star->GetGrowUpProp(growth) : 0);
    };
    // Keyed by property number, as HeroPropWindow reads them. Only 1 to 5 grow with the star; 6 to
    // 13 come straight from the hero's row, and 14 is the same for everybody.
    return {{1, grown(hero.m_nMaxHp, 51)},       {2, grown(hero.m_nAttack, 52)},
            {3, grown(hero.m_nMagicAttack, 53)}, {4, grown(hero.m_nDefend, 54)},
            {5, grown(hero.m_nMagicDefend, 55)}, {6, float(hero.m_nHit)},
            {7, float(hero.m_nDodge)},           {8, float(hero.m_nCrit)},
            {9, float(hero.m_nTenacity)},        {10, float(hero.m_nSunder)},
            {11, float(hero.m_nParry)},          {12, hero.m_fAttackSpeed},
            {13, float(hero.m_nMoveSpeed)},      {14, 2.0f}};
}

SkillLook lookOfSkill(int skillId, int level) {
    const SkillWords words = wordsOf(skillId);
    return {words.name, words.icon, describeSkill(skillId, level)};
}

void askForComments(int templateId) {
    HeroCommentDataManager& comments = heroComments();
    // This comes before the page size and order are read from the panel below, so the request
    // carries the values it leaves there. The first page is asked for in any case.
    comments.InitParams();
    CS21913 request;
    request.set_herotemplateid(templateId);
    request.set_pagenum(1);
    request.set_pagesize(comments.getPanel().m_nPageSize);
    request.set_ordertype(comments.getPanel().m_nOrderType);
    send(request);
}
