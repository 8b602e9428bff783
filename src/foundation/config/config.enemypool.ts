/** Every enemy by quiz category; a place draws its opponent from its category's list. */
// prettier-ignore
export const ENEMY_POOL = {
  nature: [
    'beast', 'wolf', 'bear', 'giantSpider', 'giantRat', 'goblin', 'kobold', 'orc', 'troll', 'harpy',
    'griffin', 'spirit', 'forestSpirit', 'waterSpirit', 'earthSpirit', 'witch', 'swampBeast', 'giantFrog', 'wildHunt',
  ],
  history: [
    'bandit', 'banditLeader', 'highwayman', 'mercenary', 'knight', 'darkKnight', 'cursedKnight', 'fallenKnight',
    'undead', 'skeleton', 'skeletonWarrior', 'skeletonArcher', 'zombie', 'ghoul', 'wraith', 'ghost', 'necromancer',
    'darkMage', 'cultist', 'orcWarrior', 'goblinWarrior', 'ancientGuardian', 'stoneGuardian', 'gargoyle',
    'ancientGolem', 'warlord', 'undeadKing',
  ],
  faith: [
    'undead', 'skeleton', 'zombie', 'ghoul', 'wraith', 'ghost', 'banshee', 'cultist', 'darkPriest', 'fallenPriest',
    'inquisitor', 'vampire', 'vampireLord', 'demon', 'demonWarrior', 'fallenKnight', 'darkPaladin', 'deathKnight',
    'possessedMonk', 'possessedNun', 'unholyGuardian', 'necromancer', 'heretic',
  ],
  culture: [
    'thief', 'pickpocket', 'burglar', 'assassin', 'cultist', 'spy', 'rogueMage', 'mage', 'darkMage', 'warlock',
    'illusionist', 'shadow', 'possessedScholar', 'forbiddenMage', 'mindFlayer', 'knowledgeKeeper',
  ],
  health: [
    'rat', 'giantRat', 'plagueRat', 'infected', 'diseased', 'mutant', 'ghoul', 'zombie', 'plagueZombie', 'corpseEater',
    'alchemist', 'madAlchemist', 'plagueDoctor', 'darkHealer', 'bloodMage', 'poisonWitch', 'plagueDemon', 'fleshGolem',
    'abomination',
  ],
  civic: [
    'thief', 'pickpocket', 'burglar', 'bandit', 'highwayman', 'mercenary', 'assassin', 'spy', 'bountyHunter',
    'crimeBoss', 'gangLeader', 'corruptGuard', 'cultist', 'darkMage', 'vampire', 'werewolf', 'undergroundBoss',
    'crimeLord',
  ],
} as const;

export type QuizCategory = keyof typeof ENEMY_POOL;
export type EnemyId = (typeof ENEMY_POOL)[QuizCategory][number];
