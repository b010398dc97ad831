/**
 * Lists the demo menu as plain data: three categories and the twelve items in them. The seed turns
 * the items into products, and the picture renderer takes the drawing, colours and name from the
 * same entries. Category names are constants because an item refers to its category by name, and
 * the seed finds the id by that exact text.
 */
const HOT_DRINKS = 'مشروبات ساخنة'
const COLD_DRINKS = 'مشروبات باردة'
const SWEETS = 'حلويات'

/**
 * A category used by an item belongs in this list too. If it isn't here and the shop has none by
 * that name, the seed finds no id for it.
 */
export const DEMO_MENU_CATEGORIES = [HOT_DRINKS, COLD_DRINKS, SWEETS]

/**
 * drawing, from and to serve the picture alone. The name goes both on the picture and into the
 * product.
 */
export interface DemoMenuItem {
  /** Follows "DEMO-" in the item's SKU. */
  readonly key: string
  /** In Arabic. */
  readonly name: string
  /**
   * Becomes the product's main name, while the Arabic one goes to nameAr.
   */
  readonly nameEn: string
  /** The shelf price, VAT included. */
  readonly price: number
  readonly category: string
  /** The name of its file in `dishes/`. */
  readonly drawing: string
  /** The colours of the gradient behind the drawing. */
  readonly from: string
  /**
   * Reached at the bottom right corner; from starts at the top left.
   */
  readonly to: string
}

/**
 * Keys must be unique and stay as they are: the seed knows an item by its SKU, so a new key for an
 * old dish would add it a second time.
 */
export const DEMO_MENU_ITEMS: readonly DemoMenuItem[] = [
  {
    key: '001',
    name: 'قهوة عربية',
    nameEn: 'Arabic Coffee',
    price: 12,
    category: HOT_DRINKS,
    drawing: 'arabic-coffee',
    from: '#8b5a2b',
    to: '#3e2723',
  },
  {
    key: '002',
    name: 'لاتيه',
    nameEn: 'Latte',
    price: 18,
    category: HOT_DRINKS,
    drawing: 'latte',
    from: '#c89b6d',
    to: '#6f4e37',
  },
  {
    key: '003',
    name: 'كابتشينو',
    nameEn: 'Cappuccino',
    price: 18,
    category: HOT_DRINKS,
    drawing: 'cappuccino',
    from: '#a1887f',
    to: '#4e342e',
  },
  {
    key: '004',
    name: 'شاهي كرك',
    nameEn: 'Karak Tea',
    price: 10,
    category: HOT_DRINKS,
    drawing: 'karak-tea',
    from: '#d7a86e',
    to: '#795548',
  },
  {
    key: '005',
    name: 'آيس لاتيه',
    nameEn: 'Iced Latte',
    price: 20,
    category: COLD_DRINKS,
    drawing: 'iced-latte',
    from: '#90caf9',
    to: '#37474f',
  },
  {
    key: '006',
    name: 'موهيتو كلاسيك',
    nameEn: 'Classic Mojito',
    price: 22,
    category: COLD_DRINKS,
    drawing: 'mojito',
    from: '#66bb6a',
    to: '#004d40',
  },
  {
    key: '007',
    name: 'عصير برتقال طازج',
    nameEn: 'Fresh Orange Juice',
    price: 15,
    category: COLD_DRINKS,
    drawing: 'orange-juice',
    from: '#ffb74d',
    to: '#e65100',
  },
  {
    key: '008',
    name: 'ميلك شيك شوكولاتة',
    nameEn: 'Chocolate Milkshake',
    price: 24,
    category: COLD_DRINKS,
    drawing: 'milkshake',
    from: '#a1887f',
    to: '#3e2723',
  },
  {
    key: '009',
    name: 'تشيز كيك',
    nameEn: 'Cheesecake',
    price: 26,
    category: SWEETS,
    drawing: 'cheesecake',
    from: '#f8bbd0',
    to: '#6a1b9a',
  },
  {
    key: '010',
    name: 'كرواسون زبدة',
    nameEn: 'Butter Croissant',
    price: 14,
    category: SWEETS,
    drawing: 'croissant',
    from: '#ffcc80',
    to: '#bf360c',
  },
  {
    key: '011',
    name: 'دونات',
    nameEn: 'Donut',
    price: 12,
    category: SWEETS,
    drawing: 'donut',
    from: '#f48fb1',
    to: '#4a148c',
  },
  {
    key: '012',
    name: 'أم علي',
    nameEn: 'Om Ali',
    price: 20,
    category: SWEETS,
    drawing: 'om-ali',
    from: '#ffe0b2',
    to: '#5d4037',
  },
]
