/*
 * Builds a dropdown menu on Radix, which handles opening, arrow keys and closing. The items,
 * labels and separators go in as children of `Menu`, because they need the context that its root
 * provides.
 */
import { DropdownMenu } from 'radix-ui'
import type { ReactNode } from 'react'
import { classes } from './classes.ts'

interface MenuProps {
  /** The button that opens it. */
  readonly trigger: ReactNode
  readonly children: ReactNode
}

/**
 * Not modal, so the page behind still scrolls and takes clicks. The portal keeps a scrolling or
 * clipping parent from cutting the panel off. With `asChild`, `trigger` must be one element that
 * accepts props and a ref.
 */
export function Menu({ trigger, children }: MenuProps) {
  return (
    <DropdownMenu.Root modal={false}>
      <DropdownMenu.Trigger asChild>{trigger}</DropdownMenu.Trigger>
      <DropdownMenu.Portal>
        <DropdownMenu.Content
          align="end"
          sideOffset={6}
          collisionPadding={8}
          className="z-50 min-w-52 rounded-medium border bg-raised p-1 shadow-high"
        >
          {children}
        </DropdownMenu.Content>
      </DropdownMenu.Portal>
    </DropdownMenu.Root>
  )
}

interface MenuItemProps {
  readonly icon?: ReactNode
  readonly isDestructive?: boolean
  readonly disabled?: boolean
  /**
   * Runs for a click or Enter, and the menu then closes.
   */
  readonly onSelect: () => void
  readonly children: ReactNode
}

export function MenuItem({ icon, isDestructive, disabled, onSelect, children }: MenuItemProps) {
  return (
    <DropdownMenu.Item
      disabled={disabled}
      onSelect={onSelect}
      className={classes(
        'flex h-9 cursor-pointer items-center gap-2.5 rounded-small px-2.5 outline-none select-none data-disabled:cursor-default data-disabled:opacity-50 [&_svg]:size-4',
        isDestructive ? 'text-bad data-highlighted:bg-bad-soft' : 'data-highlighted:bg-sunken',
      )}
    >
      {icon}
      {children}
    </DropdownMenu.Item>
  )
}

export const MenuLabel = ({ children }: { readonly children: ReactNode }) => (
  <DropdownMenu.Label className="px-2.5 py-2">{children}</DropdownMenu.Label>
)

export const MenuSeparator = () => <DropdownMenu.Separator className="my-1 border-t" />
