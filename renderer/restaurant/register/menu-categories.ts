import { ipcClient } from '#bridge/ipc-client.ts'

const PAGE_SIZE = 100

interface MenuCategory {
  readonly id: string
  readonly name: string
}

/** Who may not list the categories, such as the built-in cashier, gets those that the menu's items name. */
export async function menuCategories(mayReadCategories: boolean): Promise<readonly MenuCategory[]> {
  if (mayReadCategories) return await ipcClient.categories.list({ status: 'active' })
  const named = new Map<string, MenuCategory>()
  for (let page = 1; ; page++) {
    const query = { status: 'active', itemKind: 'sale', page, pageSize: PAGE_SIZE } as const
    const { items, total } = await ipcClient.products.list(query)
    for (const { category } of items) if (category) named.set(category.id, category)
    if (page * PAGE_SIZE >= total) break
  }
  return [...named.values()].sort((one, other) => one.name.localeCompare(other.name))
}
