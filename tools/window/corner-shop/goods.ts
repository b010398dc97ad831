/** The aisles, each with its supplier. What comes from nearby is entered with its Arabic name. */
export const AISLES = {
  bakery: { name: 'مخبوزات', supplier: 'مخبز الحي', isLocal: true },
  dairy: { name: 'ألبان وبيض', supplier: 'شركة ألبان الوادي الأخضر', isLocal: true },
  produce: { name: 'خضار وفواكه', supplier: 'شركة ألبان الوادي الأخضر', isLocal: true },
  drinks: { name: 'مشروبات', supplier: 'Najd Foods Distribution', isLocal: false },
  pantry: { name: 'مواد غذائية', supplier: 'Najd Foods Distribution', isLocal: false },
  household: { name: 'منظفات ومستلزمات منزلية', supplier: 'Najd Foods Distribution', isLocal: false },
} as const

/**
 * One article of the shop. `price` is a decimal amount, such as 12.95 for the large orange juice,
 * and not whole cents as in the café's orders, where the same sum would be 1295. `freshDays`
 * counts days from a delivery and is no date, so the list doesn't go stale.
 */
interface Goods {
  /**
   * The key leads to the supplier and to `isLocal`, and a key that `AISLES` lacks doesn't compile.
   * Suppliers are not one to an aisle: six aisles share three of them, so grouping goods by aisle
   * is not grouping them by supplier.
   */
  readonly aisle: keyof typeof AISLES
  /**
   * The pack size is part of the name, since no field holds it; it is what tells the single water
   * from the carton.
   */
  readonly name: string
  /**
   * Filled for goods from afar too, so an aisle's `isLocal` can change without touching its goods.
   */
  readonly nameAr: string
  /** With VAT. */
  readonly price: number
  /** From the delivery to the expiry date; 0 for what doesn't expire. */
  readonly freshDays: number
}

/**
 * Goes by position, and the compiler can't notice two names or two numbers that are swapped. `6,
 * 18` for the laban means a price of 6 and 18 fresh days; the cheese pastry stops at 4.5 and so
 * gets 0, which means that it doesn't expire. In the list below, the dairy rows are the ones that
 * give a fifth value, from 16 to 90 days.
 */
const row = (aisle: Goods['aisle'], name: string, nameAr: string, price: number, freshDays = 0): Goods => ({
  aisle,
  name,
  nameAr,
  price,
  freshDays,
})

/** The best sellers come first. */
export const GOODS: readonly Goods[] = [
  row('drinks', 'Water, 330 ml', 'ماء 330 مل', 1),
  row('bakery', 'Arabic bread, 5 loaves', 'خبز عربي، 5 أرغفة', 2),
  row('dairy', 'Full-fat milk, 1 l', 'حليب كامل الدسم 1 لتر', 6.5, 21),
  row('bakery', 'Cheese pastry', 'فطيرة جبن', 4.5),
  row('drinks', 'Karak tea, ready to drink', 'شاي كرك جاهز', 5),
  row('dairy', 'Laban, 1 l', 'لبن 1 لتر', 6, 18),
  row('dairy', 'Eggs, tray of 30', 'بيض، طبق 30 حبة', 21.5, 28),
  row('produce', 'Bananas, 1 kg', 'موز 1 كغ', 7.25),
  row('drinks', 'Orange juice, 1.5 l', 'عصير برتقال 1.5 لتر', 12.95),
  row('pantry', 'Crisps, salted, 150 g', 'بطاطس مقرمشة بالملح 150 غ', 7.5),
  row('produce', 'Tomatoes, 1 kg', 'طماطم 1 كغ', 6.95),
  row('bakery', 'Samoli rolls, 6 pieces', 'صامولي، 6 حبات', 3),
  row('pantry', 'Chocolate bar with hazelnuts', 'لوح شوكولاتة بالبندق', 5.75),
  row('dairy', 'Labneh, 400 g', 'لبنة 400 غ', 11.5, 24),
  row('drinks', 'Water, carton of 40 bottles', 'ماء، كرتون 40 عبوة', 16),
  row('dairy', 'Yoghurt, 6 cups', 'زبادي، 6 أكواب', 9.5, 16),
  row('produce', 'Cucumbers, 1 kg', 'خيار 1 كغ', 5.5),
  row('pantry', 'Basmati rice, 5 kg', 'أرز بسمتي 5 كغ', 46.95),
  row('household', 'Tissues, 5 boxes', 'مناديل، 5 علب', 19.95),
  row('pantry', 'Tuna in sunflower oil, 3 tins', 'تونة بزيت دوار الشمس، 3 علب', 17.5),
  row('pantry', 'Sugar, 2 kg', 'سكر 2 كغ', 11),
  row('dairy', 'Feta cheese, 500 g', 'جبن فيتا 500 غ', 14.75, 60),
  row('drinks', 'Alcohol-free malt drink, lemon', 'شراب شعير بالليمون خالٍ من الكحول', 4.25),
  row('pantry', 'Arabic coffee with cardamom, 500 g', 'قهوة عربية بالهيل 500 غ', 38.5),
  row('produce', 'Potatoes, 2 kg', 'بطاطس 2 كغ', 9.95),
  row('pantry', 'Sukkari dates, 1 kg', 'تمر سكري 1 كغ', 29),
  row('household', 'Dishwashing liquid, 1 l', 'سائل غسيل الصحون 1 لتر', 12.5),
  row('pantry', 'Sunflower oil, 1.5 l', 'زيت دوار الشمس 1.5 لتر', 21.25),
  row('pantry', 'Black tea, 100 bags', 'شاي أسود، 100 كيس', 16.5),
  row('dairy', 'Halloumi, 250 g', 'حلوم 250 غ', 18.75, 75),
  row('household', 'Bin bags, 30 pieces', 'أكياس نفايات، 30 كيس', 10.5),
  row('pantry', 'Red lentils, 1 kg', 'عدس أحمر 1 كغ', 8.75),
  row('produce', 'Lemons, 500 g', 'ليمون 500 غ', 5.25),
  row('pantry', 'Tahini, 450 g', 'طحينة 450 غ', 17.95),
  row('household', 'Laundry powder, 2.5 kg', 'مسحوق غسيل 2.5 كغ', 34.95),
  row('pantry', 'Sidr honey, 500 g', 'عسل سدر 500 غ', 95),
  row('dairy', 'Butter, unsalted, 200 g', 'زبدة غير مملحة 200 غ', 13.5, 90),
  row('household', 'Batteries, AA, 4 pieces', 'بطاريات AA، 4 حبات', 15),
  row('pantry', 'Vermicelli, 500 g', 'شعيرية 500 غ', 4.5),
  row('household', 'Oud incense, 50 g', 'بخور عود 50 غ', 55),
]
